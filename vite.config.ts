import { playwright } from '@vitest/browser-playwright'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { launchOptions } from './tools/browser.mjs'
import { servedFiles } from './tools/servedFiles.ts'

/** Vitest writes where it is between apostrophes: a folder can have one in its name. */
const quotedPath: Plugin = {
  name: 'quoted-path',
  enforce: 'pre',
  transform: {
    filter: { id: /^\0vitest\/browser$/ },
    handler: code => code.replace(/from '(.*)'$/gm, (_, path) => `from ${JSON.stringify(path)}`),
  },
}

export default defineConfig({
  base: './',
  plugins: [servedFiles(), quotedPath],
  // Found late, they would make the page of a running test load again.
  optimizeDeps: { include: ['ml-matrix', '@codemirror/autocomplete', '@codemirror/language'] },
  // The editor's own page; the program that it loads is built by tools/program.config.ts.
  build: {
    emptyOutDir: false,
    modulePreload: { polyfill: false },
    target: 'es2022',
    rollupOptions: {
      external: /player\/kvxLoad$/,
      output: {
        paths: () => './korvantix.js',
        entryFileNames: 'page.js',
        assetFileNames: 'parts/[name]-[hash][extname]',
      },
    },
  },
  test: {
    reporters: ['default'],
    // These end what hangs, however busy the machine is. What has to be fast is measured by `npm run bench`.
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 60_000 } },
    browser: { connectTimeout: 600_000 },
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{src,tools,app}/**/*.test.ts'],
          exclude: ['**/*.page.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['src/**/*.page.test.ts'],
          setupFiles: ['tools/firstPress.ts'],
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
