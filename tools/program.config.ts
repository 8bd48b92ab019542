import { readFileSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { defineConfig, type Plugin } from 'vite'

/**
 * The program as host pages get it. `korvantix.js` holds all that a figure needs, so that it is there
 * after one request; the editor and its texts are parts that come when they are asked for. A part is
 * handed the program that asked for it, whatever address the page has used for that.
 */

const partLoader = readFileSync(new URL('partLoader.js', import.meta.url), 'utf8')

/** Tells browsers that a plain script is in UTF-8, whatever its page is in. */
const utf8 = '\uFEFF'

/** What stands around the program: for pages that import it, and for those with a plain script. */
const around = {
  module: [
    'const kvxAddress = import.meta.url, exports = {}',
    'const { kvxLoad: kvxLoader } = globalThis; export { kvxLoader as kvxLoad }',
  ],
  classic: [
    // An arrow function would be read twice before it runs.
    // A script within a page has no address of its own. A picture of the page can answer to the name of
    // the property itself.
    "(function () { 'use strict'; const kvxAddress = " +
      "Object.getOwnPropertyDescriptor(Document.prototype, 'currentScript').get.call(document).src || " +
      'document.baseURI, exports = {}',
    '})()',
  ],
} as const

interface Chunk {
  readonly isEntry: boolean
  readonly imports: readonly string[]
}

const before = ({ isEntry, imports }: Chunk) =>
  isEntry
    ? `${around.module[0]}\n${partLoader}`
    : `${utf8}kvxNewPart = { needs: ${JSON.stringify(imports.map(file => basename(file)))}, ` +
      // In parentheses, a function is not read twice before it runs either.
      "run: (function (exports, require, kvxPart) { 'use strict'"

const after = ({ isEntry }: Chunk) => (isEntry ? around.module[1] : '})}')

const lazy = /Promise\.resolve\(\)\.then\(\(\) => require\("(?:[^"]*\/)?([^"/]+)"\)\)/g

function parts(): Plugin {
  return {
    name: 'parts',
    renderChunk(code, { dynamicImports, fileName }) {
      let found = 0
      const result = code.replace(lazy, (_, file) => {
        found++
        return `kvxPart("${file}")`
      })
      if (found !== dynamicImports.length) this.error(`${fileName}: parts that are not loaded`)
      return { code: result, map: null }
    },
    writeBundle({ dir = 'dist' }) {
      let code = readFileSync(join(dir, 'korvantix.js'), 'utf8')
      around.module.forEach((line, i) => {
        code = code.replace(line, () => around.classic[i])
      })
      writeFileSync(join(dir, 'korvantix.classic.js'), utf8 + code)
    },
  }
}

export default defineConfig({
  define: { 'import.meta.url': 'kvxAddress' },
  plugins: [parts()],
  build: {
    sourcemap: true,
    license: { fileName: 'licenses.md' },
    target: 'es2022',
    // Styles for the browsers that readers need at least: for older ones `:has` would be wrapped, and weigh more.
    cssTarget: ['chrome105', 'firefox121', 'safari16.4'],
    lib: { entry: { korvantix: 'src/player/kvxLoad.ts' }, formats: ['cjs'] },
    rollupOptions: {
      // What the editor shares with figures stays in the one file.
      preserveEntrySignatures: 'allow-extension',
      output: {
        entryFileNames: '[name].js',
        chunkFileNames: 'parts/[name]-[hash].js',
        postBanner: before,
        postFooter: after,
      },
    },
  },
})
