import { defineConfig } from 'vite'

/** The main process of the desktop program; what it shows is the editor's page beside it. */
export default defineConfig({
  build: {
    ssr: 'app/main.ts',
    target: 'node20',
    copyPublicDir: false,
    rollupOptions: { output: { entryFileNames: 'korvantix.mjs' } },
  },
})
