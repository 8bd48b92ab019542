import { nombreMaxObj } from '../../calculation/tree/codes'
import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { defaultFillOpacity } from '../../kernel/base/constants'
import { ObjectNatures } from '../../kernel/base/kinds'
import { userError } from '../../kernel/base/queue'
import {
  type BinaryInputStream,
  type BinaryOutputStream,
  inputStreamError,
} from '../../kernel/base/stream'
import { FillStyles } from '../../kernel/base/styles'
import { CImplementationProto } from '../../kernel/figure/CImplementationProto'
import { CPrototype } from '../../kernel/figure/CPrototype'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { afficheTout, setReady4Typesetting } from '../../kernel/model/listDisplay'
import { create, fields } from '../../kernel/model/record'
import { asOneRecomputation, spendWork } from '../../kernel/model/work'
import {
  type Application,
  enchainable,
  finauxDe,
  implementeUneFois,
  nommeApplications,
} from '../constructions'
import { CSurfacePolygone } from '../display/surfaces'
import type { CPt } from '../geometry/points'
import { CLigneBrisee, CPolygone } from '../geometry/polygons'
import { CMacroAvecListe } from './CMacro'

/** A construction, and how often it is applied. */
interface Level {
  readonly proto: CPrototype
  readonly fois: number
}

/** How many objects constructions add, headers included. */
export const nombreObjets = (levels: readonly Level[]): number =>
  levels.reduce(
    (sum, { proto, fois }) => sum + fois * (proto.longueur() - proto.nbObjSources + 1),
    0,
  )

/** To name what it builds, a macro goes through the names of the figure; counted for each object. */
const namingWork = 40

/** How results are joined. */
export const lineChoices = { none: 0, polygon: 1, brokenLine: 2 } as const

function readColor(stream: BinaryInputStream): RgbaColor {
  return new RgbaColor(stream.readByte(), stream.readByte(), stream.readByte())
}

function writeColor({ red, green, blue }: RgbaColor, stream: BinaryOutputStream): void {
  for (const component of [red, green, blue]) stream.writeByte(component)
}

/** Of a construction that the figure no longer has an empty one is left, and a macro that cannot run. */
function readProto(stream: BinaryInputStream, list: CListeObjets): CPrototype {
  return list.constructions[stream.readInt()] ?? new CPrototype(list)
}

function writeProto(proto: CPrototype, stream: BinaryOutputStream, list: CListeObjets): void {
  stream.writeInt(list.constructions.indexOf(proto))
}

const isPoint = (object: CElementBase): object is CPt => object.estDeNature(ObjectNatures.NTtPoint)

/** Base of the macros that apply constructions again and again to what they have made. */
abstract class MacroConstruction extends CMacroAvecListe {
  /** So many of the sources, from the first, stay the same throughout. */
  nbSourcesPourIter = 0
  /** The colour of all results, if one is imposed. */
  imposerCouleur = false
  couleurImp = RgbaColor.black
  /** See `lineChoices`. */
  choixLigne: number = lineChoices.none
  couleurLigne = RgbaColor.black
  styleLigne = new StrokeStyle(this.listeProprietaire, StrokeStyle.styleTraitContinu, 1)
  polygoneRempli = false

  private dejaExecute = false

  /** Each application feeds several others. */
  protected readonly ramifie: boolean = false

  /** How often each construction is applied. */
  protected abstract niveaux(): readonly Level[]
  /** Whether what each application makes can be given to those that it feeds. */
  protected abstract seSuivent(): boolean
  /** Applies the constructions; points to join are added to `vertices`. */
  protected abstract construit(vertices: CPt[]): Application[]

  /** All applications of the macro's constructions in the figure. */
  private applications(): CImplementationProto[] {
    const names = new Set(this.niveaux().map(({ proto }) => proto.nom))
    return this.listeProprietaire.col
      .filter(object => object instanceof CImplementationProto)
      .filter(({ nomProto }) => names.has(nomProto))
  }

  /** Lengths of the series of applications that begin with the macro's objects and feed each other. */
  private series(): number[] {
    const { listeAssociee: own, nbSourcesPourIter } = this
    const lengths: number[] = []
    let members = new Set<CElementBase>()
    for (const header of this.applications()) {
      const sources = header.listeSources
      const begins = sources.length === own.length && sources.every((one, i) => one === own[i])
      if (begins && (lengths.length === 0 || nbSourcesPourIter < own.length)) {
        lengths.push(0)
        members = new Set()
      } else if (!begins && !sources.some(one => one?.impProto && members.has(one.impProto)))
        continue
      members.add(header)
      lengths[lengths.length - 1]++
    }
    return lengths
  }

  private nombreApplications(): number {
    return this.niveaux().reduce((sum, { fois }) => sum + fois, 0)
  }

  /** Runs once, as long as anything of what it has made is there; a figure read again may hold it. */
  override executionPossible(): boolean {
    if (this.applications().length === 0) this.dejaExecute = false
    return !this.dejaExecute && !this.series().includes(this.nombreApplications())
  }

  /** The figure can have been saved with what it built at its start, or with what was left of that. */
  override resteAuDemarrage(): boolean {
    const least = Math.min(2, this.nombreApplications())
    return !this.series().some(length => length >= least)
  }

  protected override execute(dessine: boolean): void {
    const before = this.listeProprietaire.longueur()
    const after = before + nombreObjets(this.niveaux())
    if (after > nombreMaxObj || !spendWork(before * namingWork))
      throw userError(`${this.intitule} : trop d’objets`)
    const { length } = this.listeAssociee
    if (!this.niveaux().every(({ proto }) => proto.nbObjSources === length) || !this.seSuivent())
      throw userError(`${this.intitule} : les objets créés ne peuvent pas servir de sources`)
    this.dejaExecute = true
    const list = this.listeProprietaire
    const start = list.longueur()
    const vertices: CPt[] = []
    const applications = asOneRecomputation(() => this.construit(vertices))
    nommeApplications(list, applications, this.ramifie)
    if (this.imposerCouleur)
      // Fills stay as transparent as they are.
      for (const application of applications)
        for (const object of finauxDe(application))
          if (object.estDeNature(ObjectNatures.NTtObj))
            object.donneCouleur(RgbaColor.colorWithOpacity(this.couleurImp, object.couleur.opacity))
    this.joint(vertices)
    list.recalcule(list.col.slice(start), false)
    if (dessine) {
      setReady4Typesetting(list)
      afficheTout(list, start)
    }
    this.termineAction()
  }

  private joint(vertices: readonly CPt[]): void {
    const { choixLigne, listeProprietaire: list } = this
    if (choixLigne === lineChoices.none || vertices.length < 2) return
    const add = <T extends CElementGraphique>(object: T, opacity = 1): T => {
      object.donneCouleur(RgbaColor.colorWithOpacity(this.couleurLigne, opacity))
      list.add(object)
      return object
    }
    const style = new StrokeStyle(list, this.styleLigne.style, this.styleLigne.strokeWidth)
    if (choixLigne !== lineChoices.polygon) {
      add(create(CLigneBrisee, list, { colPoints: vertices, style }))
      return
    }
    const bord = add(create(CPolygone, list, { colPoints: [...vertices, vertices[0]], style }))
    if (this.polygoneRempli)
      add(
        create(CSurfacePolygone, list, { bord, styleRemplissage: FillStyles.transp }),
        defaultFillOpacity,
      )
  }

  /** The end of both records. */
  protected readLigne(stream: BinaryInputStream, list: CListeObjets): void {
    this.imposerCouleur = stream.readBoolean()
    if (this.imposerCouleur) this.couleurImp = readColor(stream)
    this.choixLigne = stream.readInt()
    if (this.choixLigne === lineChoices.none) return
    this.couleurLigne = readColor(stream)
    this.styleLigne = new StrokeStyle(list)
    if (list.numeroVersion < 15) this.styleLigne.readOld(stream, list, false)
    else this.styleLigne.read(stream, list)
    if (this.choixLigne === lineChoices.polygon) this.polygoneRempli = stream.readBoolean()
  }

  protected writeLigne(stream: BinaryOutputStream): void {
    stream.writeBoolean(this.imposerCouleur)
    if (this.imposerCouleur) writeColor(this.couleurImp, stream)
    stream.writeInt(this.choixLigne)
    if (this.choixLigne === lineChoices.none) return
    writeColor(this.couleurLigne, stream)
    this.styleLigne.write(stream)
    if (this.choixLigne === lineChoices.polygon) stream.writeBoolean(this.polygoneRempli)
  }

  protected reprendLigne(other: MacroConstruction): void {
    this.imposerCouleur = other.imposerCouleur
    this.couleurImp = other.couleurImp
    this.choixLigne = other.choixLigne
    this.couleurLigne = other.couleurLigne
    this.styleLigne = other.styleLigne
    this.polygoneRempli = other.polygoneRempli
  }
}

/** Applies a construction to its own results, a number of times. */
export class CMacroConstructionIterative extends MacroConstruction {
  static override readonly className = 'CMacroConstructionIterative'
  static override readonly record = fields<CMacroConstructionIterative>(f => [
    f.custom({
      name: 'proto',
      read(macro, stream, list) {
        macro.proto = readProto(stream, list)
      },
      write: (macro, stream, list) => writeProto(macro.proto, stream, list),
    }),
    f.int('nbIter'),
    f.int('nbSourcesPourIter'),
    f.custom({
      name: 'choixLigne',
      read: (macro, stream, list) => macro.readLigne(stream, list),
      write: (macro, stream) => macro.writeLigne(stream),
      copy: (from, to) => to.reprendLigne(from),
    }),
  ])

  proto!: CPrototype
  nbIter = 2

  protected override niveaux() {
    return [{ proto: this.proto, fois: Math.max(1, this.nbIter) }]
  }

  protected override seSuivent(): boolean {
    const { proto, nbIter, nbSourcesPourIter } = this
    return nbIter < 2 || enchainable(proto, 0, proto, nbSourcesPourIter)
  }

  protected override construit(vertices: CPt[]): Application[] {
    const { listeProprietaire: list, proto, nbSourcesPourIter: fixed } = this
    let sources = this.listeAssociee
    const first = sources.find(isPoint)
    if (first !== undefined) vertices.push(first)
    const applications: Application[] = []
    for (let n = 0; n < Math.max(1, this.nbIter); n++) {
      const application = implementeUneFois(list, proto, sources)
      applications.push(application)
      const finals = finauxDe(application)
      const point = finals.find(isPoint)
      if (point !== undefined) vertices.push(point)
      sources = sources.map((source, slot) => finals[slot - fixed] ?? source)
    }
    return applications
  }
}

/** Applies a construction for each level to the results of the level above, branching out. */
export class CMacroConstructionRecursive extends MacroConstruction {
  static override readonly className = 'CMacroConstructionRecursive'
  static override readonly record = fields<CMacroConstructionRecursive>(f => [
    f.custom({
      name: 'tableProto',
      read(macro, stream, list) {
        const levels = stream.readInt() + 1
        if (levels < 1 || 4 * levels > stream.remaining()) throw new Error(inputStreamError)
        macro.tableProto = Array.from({ length: levels }, () => readProto(stream, list))
      },
      write(macro, stream, list) {
        stream.writeInt(macro.profondMax)
        for (const proto of macro.tableProto) writeProto(proto, stream, list)
      },
    }),
    f.int('pasRec'),
    f.int('nbImp'),
    f.int('nbSourcesPourIter'),
    f.bool('creationNiveauMax'),
    f.custom({
      name: 'choixLigne',
      read: (macro, stream, list) => macro.readLigne(stream, list),
      write: (macro, stream) => macro.writeLigne(stream),
      copy: (from, to) => to.reprendLigne(from),
    }),
  ])

  /** The construction of each level. */
  tableProto: readonly CPrototype[] = []
  /** Branch m takes results from the one with number m × `pasRec` on. */
  pasRec = 1
  /** Branches from each application. */
  nbImp = 2
  /** Above the last level, only what the next one needs is made. */
  creationNiveauMax = false

  protected override readonly ramifie = true

  get profondMax(): number {
    return this.tableProto.length - 1
  }

  protected override niveaux() {
    return this.tableProto.map((proto, level) => ({ proto, fois: this.nbImp ** level }))
  }

  protected override seSuivent(): boolean {
    const { tableProto, pasRec, nbImp, nbSourcesPourIter } = this
    return tableProto
      .slice(1)
      .every((next, level) =>
        Array.from({ length: nbImp }, (_, m) =>
          enchainable(tableProto[level], pasRec * m, next, nbSourcesPourIter),
        ).every(Boolean),
      )
  }

  protected override construit(vertices: CPt[]): Application[] {
    const { listeProprietaire: list, tableProto, pasRec, nbImp, profondMax } = this
    const fixed = this.listeAssociee.slice(0, this.nbSourcesPourIter)
    const applications: Application[] = []
    // Each branch is complete before the next one begins.
    const waiting = [{ depth: 0, variable: this.listeAssociee.slice(this.nbSourcesPourIter) }]
    for (let next = waiting.pop(); next !== undefined; next = waiting.pop()) {
      const { depth, variable } = next
      const partly = this.creationNiveauMax && depth < profondMax
      const wanted = partly ? variable.length + pasRec * (nbImp - 1) : undefined
      const sources = [...fixed, ...variable]
      const application = implementeUneFois(list, tableProto[depth], sources, wanted)
      applications.push(application)
      const finals = finauxDe(application)
      if (depth === profondMax) {
        vertices.push(...finals.filter(isPoint))
        continue
      }
      for (let m = nbImp - 1; m >= 0; m--) {
        const feed = finals.slice(pasRec * m, pasRec * m + variable.length)
        if (feed.length === variable.length) waiting.push({ depth: depth + 1, variable: feed })
      }
    }
    return applications
  }
}
