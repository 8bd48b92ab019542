import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { launchOptions } from './tools/browser.mjs'
import { servedFiles } from './tools/servedFiles.ts'

export default defineConfig({
  base: './',
  plugins: [servedFiles()],
  // Found late, it would make the page of a running test load again.
  optimizeDeps: { include: ['ml-matrix'] },
  build: {
    // A part is fetched together with what it imports. Browsers that cannot do that need no substitute,
    // which would be a script that host pages may forbid.
    modulePreload: { polyfill: false },
    sourcemap: true,
    license: { fileName: 'licenses.md' },
    target: 'es2022',
    rollupOptions: {
      input: { page: 'index.html', korvantix: 'src/player/kvxLoad.ts' },
      // Host pages import from the loader by name.
      preserveEntrySignatures: 'exports-only',
      output: {
        entryFileNames: '[name].js',
        chunkFileNames: 'parts/[name]-[hash].js',
        assetFileNames: 'parts/[name]-[hash][extname]',
        // One file to fetch before the loader can ask for the rest.
        codeSplitting: { groups: [{ name: 'loader', test: /player\/kvxLoad/ }] },
      },
    },
  },
  test: {
    reporters: ['default'],
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{src,tools}/**/*.test.ts'],
          exclude: ['**/*.page.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          // Whole stories, on machines that do other things besides.
          testTimeout: 60_000,
          include: ['src/**/*.page.test.ts'],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: launchOptions() }),
            instances: [{ browser: 'chromium', viewport: { width: 1000, height: 700 } }],
          },
        },
      },
    ],
  },
})
