/*
 * Adds, applies, renames, removes, saves and merges the constructions kept in doc.tablePrototypes
 * and what applies them in the figure. The tools that change something end with commit, and giving
 * up or failing returns before it. Saving writes a file and leaves the figure as it is, so it has
 * no commit.
 */
import {
  applyForm,
  choiceForm,
  describeForm,
  fileForm,
  mergeForm,
} from '../dialogs/constructionForms'
import { fusionImpConst, fusionImpConstByName } from '../editing/fusion'
import { retire } from '../editing/remove'
import { emportesAvec, renomme } from '../editing/userConstructions'
import type { KvxApp } from '../editor/KvxApp'
import { constructionFileExtension } from '../kernel/base/constants'
import { BinaryInputStream, BinaryOutputStream } from '../kernel/base/stream'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { sourcesFor } from './constructionSources'
import type { Tool } from './Tool'

const aConstruction = ({ doc }: KvxApp) => doc.tablePrototypes.length > 0
const anApplied = ({ listePr }: KvxApp) =>
  listePr.col.some(object => object instanceof CImplementationProto)

/** Adds a construction from a file; another of its name gets a number. */
export const addConst: Tool = {
  name: 'AddConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 2],
  once: true,
  async run(run) {
    const { doc } = run.app
    const file = await run.file(constructionFileExtension)
    // Kept for the way back: the table is replaced below, not changed in place, so this array
    // stays as it was.
    const before = doc.tablePrototypes
    try {
      const bytes = new Uint8Array(await file.arrayBuffer())
      // Its buttons know what they apply by places in the figure that it comes from.
      doc.tablePrototypes = []
      const proto = doc.addPrototype(new BinaryInputStream(bytes))
      doc.tablePrototypes = [...before, proto]
      const { nom } = proto
      // The name from the file stays in nom, so numbers do not pile up: with Square and Square 2
      // present, the new one becomes Square 3.
      for (let n = 2; before.some(other => other.nom === proto.nom); n++) proto.nom = `${nom} ${n}`
      run.app.lit(doc.getBytes())
    } catch (error) {
      console.error(error)
      // An error in reading the file, or later in lit, brings the old table back, and nothing is
      // committed.
      doc.tablePrototypes = before
      await run.warn('FichierErr')
      return
    }
    run.commit()
  },
}

export const impConstFig: Tool = {
  name: 'ImpConstFig',
  id: -1,
  level: 0,
  at: ['GestionConst', 3],
  once: true,
  available: aConstruction,
  async run(run) {
    const { proto } = await run.ask(applyForm)
    // The sources are awaited first, one for each slot of the construction. Formulas typed on the
    // way are already in the figure when implement is called.
    run.implement(proto, await sourcesFor(run, proto))
    run.commit([])
  },
}

export const modifConst: Tool = {
  name: 'ModifConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 4],
  once: true,
  available: aConstruction,
  async run(run) {
    const { proto } = await run.ask(choiceForm('ModifConst'))
    const values = await run.askIf(describeForm(proto))
    // Giving up the second form leaves the name and the comment as they were.
    if (values === null) return
    renomme(proto, values.nom)
    proto.commentaire = values.commentaire
    run.commit()
  },
}

/** Removes a construction, with the buttons that apply it; what it has made stays. */
export const supConst: Tool = {
  name: 'SupConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 5],
  once: true,
  available: aConstruction,
  async run(run) {
    const { app, list } = run
    const { proto } = await run.ask(choiceForm('SupConst'))
    const { constructions, objects } = emportesAvec(proto)
    // One construction and no object make 1 and go without a question; one button more makes 2 and
    // is asked about. A refusal returns before anything is removed.
    if (constructions.size + objects.length > 1 && !(await run.confirm('ch37'))) return
    retire(list, objects)
    app.doc.tablePrototypes = app.doc.tablePrototypes.filter(one => !constructions.has(one))
    run.commit()
  },
}

export const saveConst: Tool = {
  name: 'SaveConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 6],
  once: true,
  available: aConstruction,
  async run(run) {
    const { proto } = await run.ask(choiceForm('SaveConst'))
    const { host } = run.app
    // A host that asks for a name itself is handed the construction's own; otherwise a form asks,
    // and null ends the tool with no file.
    const values = host.asksName ? { name: proto.nom } : await run.askIf(fileForm)
    if (values === null) return
    const stream = new BinaryOutputStream()
    proto.write(stream)
    await host.save(`${values.name}.${constructionFileExtension}`, new Blob([stream.ba]))
  },
}

export const fusion: Tool = {
  name: 'FusionImpConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 7],
  once: true,
  available: anApplied,
  async run(run) {
    fusionImpConst(run.list)
    run.commit()
  },
}

export const fusionByName: Tool = {
  name: 'FusionImpByName',
  id: -1,
  level: 0,
  at: ['GestionConst', 8],
  once: true,
  available: anApplied,
  async run(run) {
    const { names } = await run.ask(mergeForm)
    // The names are merged one after the other, with a single commit for all of them.
    for (const name of names) fusionImpConstByName(run.list, name)
    run.commit()
  },
}
