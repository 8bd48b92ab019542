// Stands at the head of the built program, see `program.config.ts`.

const kvxParts = { 'korvantix.js': Promise.resolve(exports) }

function kvxPart(file) {
  kvxParts[file] ??= kvxRun(file).catch(error => {
    // It is asked for again the next time.
    delete kvxParts[file]
    throw error
  })
  return kvxParts[file]
}

async function kvxRun(file) {
  const { needs, run } = await kvxFetch(new URL(`parts/${file}`, kvxAddress).href)
  const found = {}
  for (const need of needs) found[need] = await kvxPart(need)
  const part = {}
  run(part, path => found[path.split('/').pop()], kvxPart)
  return part
}

/** What the document has itself: an image named "head" would answer in its place. */
const kvxOwn = name => Reflect.get(Document.prototype, name, document)

/** As a script of the page: those can come from a disk, or from another site, and modules cannot. */
function kvxFetch(address) {
  return new Promise((resolve, reject) => {
    const script = kvxOwn('createElement').call(document, 'script')
    script.onload = () => {
      script.remove()
      resolve(globalThis.kvxNewPart)
    }
    script.onerror = () => {
      script.remove()
      reject(new Error(`Impossible de charger ${address}`))
    }
    script.src = address
    kvxOwn('head').append(script)
  })
}
