import { formatVersion, uniteDegre } from '../base/constants'
import { CalcNatures, ObjectNatures } from '../base/kinds'
import { type BinaryInputStream, type BinaryOutputStream, inputStreamError } from '../base/stream'
import type { CElementBase } from '../model/CElementBase'
import type { CElementGraphique } from '../model/CElementGraphique'
import { CListeObjets } from '../model/CListeObjets'
import { readObjects, writeObjects } from '../model/listRecord'
import { CElementGenerique } from './CElementGenerique'

/** Version of the records written now. */
const recordVersion = 9

/** Format version in which the objects of an older record are written; newer ones follow the file. */
const versionOfObjects: Partial<Record<number, number>> = {
  0: 7,
  1: 7,
  2: 7,
  4: 11,
  5: 15,
  6: 19,
  7: 20,
  8: 21,
}

/**
 * A reusable piece of figure: slots for its sources, then the steps and results built on them.
 * Inside, what refers to a source refers to a stand-in for its slot.
 */
export class CPrototype extends CListeObjets {
  // What the sources are: drawn objects, both kinds, or numbers
  static readonly graph = 0
  static readonly mixtes = 1
  static readonly calc = 2

  /** What an empty construction takes in a stream. */
  static readonly leastBytes = 21

  override readonly isConstruction = true
  nom = ''
  commentaire = ''
  natureSources: number = CPrototype.graph
  nbObjSources = 0
  nbObjFinaux = 0
  readonly listeProprietaire: CListeObjets
  /** While the construction is applied: the list that receives the copies, and where they begin. */
  listePourImplementation: CListeObjets | null = null
  indicePremierObjetPourImplementation = 0

  constructor(list: CListeObjets) {
    super(uniteDegre)
    this.listeProprietaire = list
  }

  /**
   * A construction from a piece of a figure: the sources first, then the objects in figure order,
   * of which `finals` are the results.
   */
  static fromFigure(
    list: CListeObjets,
    natureSources: number,
    nbSources: number,
    objects: CListeObjets,
    finals: CListeObjets,
  ): CPrototype {
    const proto = new CPrototype(list)
    proto.natureSources = natureSources
    proto.nbObjSources = nbSources
    proto.nbObjFinaux = finals.longueur()
    objects.col.forEach((object, i) => {
      if (i < nbSources) {
        proto.add(slotFor(object, objects, proto))
        return
      }
      const copy = object.getClone(objects, proto)
      copy.impProto = null
      copy.estElementFinal = finals.contains(object)
      if (copy.estElementFinal && object.estDeNature(ObjectNatures.NTtObj))
        (copy as CElementBase as CElementGraphique).tag = (object as CElementGraphique).tag
      proto.add(copy)
    })
    return proto
  }

  override get constructions(): readonly CPrototype[] {
    return this.listeProprietaire.constructions
  }

  override indexOf(object: CElementBase | null): number {
    const i = super.indexOf(object?.elementGeneriqueAssocie ?? object)
    const { listePourImplementation: target } = this
    if (i === -1 || target === null) return i
    if (i >= this.nbObjSources)
      return this.indicePremierObjetPourImplementation + i - this.nbObjSources
    return target.indexOf((this.col[i] as CElementGenerique).elementAssocie)
  }

  read(stream: BinaryInputStream, version: number): void {
    this.listePourImplementation = null
    const recorded = stream.readInt()
    this.numeroVersion = versionOfObjects[recorded] ?? version
    this.nom = stream.readUTF()
    this.commentaire = stream.readUTF()
    this.nbObjSources = stream.readWhole()
    this.nbObjFinaux = stream.readWhole()
    this.natureSources = stream.readByte()
    const { indiceEnCours: start } = stream
    const known = stream.listeNomsClasse.length
    try {
      readObjects(this, stream)
    } catch {
      // Some records tell a newer version than their objects have.
      this.retireTout()
      this.pointeurLongueurUnite = null
      this.useLatex = false
      stream.listeNomsClasse.length = known
      stream.listeNumerosVersion.length = known
      stream.indiceEnCours = start
      this.numeroVersion = 18
      readObjects(this, stream)
    }
    this.numeroVersion = formatVersion
    // A source behind its results would become an object of the figure.
    const { col, nbObjSources: slots } = this
    const misplaced = col.some((object, i) => object instanceof CElementGenerique !== i < slots)
    if (misplaced || slots > col.length) throw new Error(inputStreamError)
  }

  write(stream: BinaryOutputStream): void {
    this.listePourImplementation = null
    stream.writeInt(recordVersion)
    stream.writeUTF(this.nom)
    stream.writeUTF(this.commentaire)
    stream.writeInt(this.nbObjSources)
    stream.writeInt(this.nbObjFinaux)
    stream.writeByte(this.natureSources)
    writeObjects(this, stream)
  }
}

function slotFor(
  source: CElementBase,
  objects: CListeObjets,
  proto: CPrototype,
): CElementGenerique {
  const slot = new CElementGenerique(proto)
  slot.natureGraphique = source.getNature()
  slot.natCal = source.getNatureCalcul()
  if (source.estDeNatureCalcul(CalcNatures.NObjCalcPourSourcesProtoSaufRep))
    slot.nom = source.getNom()
  else if (
    source.estDeNature(ObjectNatures.NObjNommable) &&
    objects.col.some(object => object.nomIndispensable(source))
  )
    slot.nom = source.nom
  return slot
}
