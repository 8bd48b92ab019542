/*
 * Represents kinds as bit sets and builds two tables of them, one for what is drawn and one for
 * what has a value. Single kinds come from `ofIndice`; named unions are joined from them by `or`
 * while the module loads, each after its parts, and are then asked through `isOfNature`. The
 * tables number independently: 13 is NCercle in one and NMesureLongueur in the other, and a mask
 * does not tell its table, so never compare across them. The functions at the end widen a source's
 * kind. Every import is a type, so loading this loads no object class.
 */
import type { CCalcul, CFonc } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import type { CDerivee } from '../../calculation/objects/derivatives'
import type { CLongueur, CMesureX } from '../../calculation/objects/measures'
import type { CMarqueAngleAncetre } from '../../objects/display/angleMarks'
import type { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import type { CLieuDeBase } from '../../objects/display/loci'
import type { CTransformation } from '../../objects/display/transformations'
import type { CArcDeCercleAncetre } from '../../objects/geometry/arcs'
import type { CCercle } from '../../objects/geometry/circles'
import type { CRepere } from '../../objects/geometry/frame'
import type { CBipoint } from '../../objects/geometry/intersections'
import type { CDemiDroite, CDroite } from '../../objects/geometry/lines'
import type { CPointLie } from '../../objects/geometry/linkedPoints'
import type { CPointBase, CPt } from '../../objects/geometry/points'
import type { CLigneBrisee, CPolygone } from '../../objects/geometry/polygons'
import type { CMarqueSegment } from '../../objects/geometry/segmentMark'
import type { CSegment, CVecteur } from '../../objects/geometry/segments'
import type { CMacro } from '../../objects/macros/CMacro'
import type { CAffLiePt } from '../../objects/texts/CAffLiePt'
import type { CCommentaire } from '../../objects/texts/CCommentaire'
import type { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import type { CImage } from '../../objects/texts/CImage'
import type { CLatex } from '../../objects/texts/CLatex'
import type { CImplementationProto } from '../figure/CImplementationProto'
import type { CElementGraphique } from '../model/CElementGraphique'

/**
 * A set of object kinds: bits 0 to 30 lie in `low`, those from 31 on in `high`. The whole program
 * asks what an object is by intersecting its kind with a union, never by its class; the type knows
 * what is common to the classes of these kinds. Masks are values: no operation changes one.
 */
export class NatureMask<T = unknown> {
  /**
   * Both halves are signed 32-bit numbers, as the bit operators give them. Kinds fill only 31 bits
   * of `low`, though a complement sets its sign bit too.
   */
  readonly low: number
  readonly high: number
  /** Only there for the types. */
  isKindOf?(object: T): void

  constructor(low: number, high: number) {
    this.low = low
    this.high = high
  }

  /**
   * Starts from all bits and clears those that a mask lacks, so a call without masks gives every
   * bit, not none. Unlike `or`, it does not keep the object type.
   */
  static and(...masks: NatureMask[]): NatureMask {
    let low = -1
    let high = -1
    for (const mask of masks) {
      low &= mask.low
      high &= mask.high
    }
    return new NatureMask(low, high)
  }

  /**
   * Starts from no bit and gathers, so a call without masks gives the empty set. The type is
   * joined likewise: NTtCercle stands for a CCercle or a CArcDeCercleAncetre.
   */
  static or<M extends readonly NatureMask[]>(...masks: M): NatureMask<Objects<M[number]>> {
    let low = 0
    let high = 0
    for (const mask of masks) {
      low |= mask.low
      high |= mask.high
    }
    return new NatureMask(low, high)
  }

  isZero(): boolean {
    return (this.low | this.high) === 0
  }

  isNotZero(): boolean {
    return !this.isZero()
  }

  /**
   * The copy has equal bits but is another instance, and its type no longer tells what the objects
   * are.
   */
  getClone(): NatureMask {
    return new NatureMask(this.low, this.high)
  }

  /**
   * Asks for the very same set, where `isOfNature` asks only for an overlap: NPointLie is of
   * NTtPoint but does not equal it.
   */
  equals(other: NatureMask): boolean {
    return this.low === other.low && this.high === other.high
  }

  /** Whether the two share a kind; to be of no kind at all is a kind of its own. */
  isOfNature(mask: NatureMask): boolean {
    // One common bit is enough, so the question has the same answer either way round. NLatex, bit
    // 4 of `high`, meets NTtObj there but shares nothing with NTtPoint.
    if ((mask.low & this.low) !== 0 || (mask.high & this.high) !== 0) return true
    // Without a common bit two empty sets still match, while an empty and a filled one do not.
    return mask.isZero() && this.isZero()
  }

  /** Number of the lowest kind, -1 for none. */
  indice(): number {
    // `x & -x` keeps only the lowest set bit. For kinds 2 and 5 together `low` is 36, 36 & -36 is
    // 4, clz32(4) is 29, and 31 - 29 gives 2.
    if (this.low !== 0) return 31 - Math.clz32(this.low & -this.low)
    // Reached only when `low` is empty. Bit 0 here is kind 31, hence 62 in place of 31: for NLatex
    // `high` is 16, clz32(16) is 27, and 62 - 27 gives 35.
    if (this.high !== 0) return 62 - Math.clz32(this.high & -this.high)
    return -1
  }

  /** The kind with a number, as streams store it; none for -1. */
  static ofIndice<T = unknown>(n: number): NatureMask<T> {
    if (n < 0) return new NatureMask(0, 0)
    // Shift counts wrap at 32, so the numbers that fit end at 62; 63 would come out as kind 31
    // again.
    return n < 31 ? new NatureMask(1 << n, 0) : new NatureMask(0, 1 << (n - 31))
  }
}

/** What the objects of a mask's kinds are. */
type Objects<M> = M extends NatureMask<infer T> ? T : never

/**
 * Only declared, so there is no value behind it at run time; it serves as a key in the type below.
 */
declare const asked: unique symbol

/** An object that was asked for its kind; others of its class may be of another kind. */
export type OfKind<T> = T & { readonly [asked]?: true }

/**
 * Both work when taken off the class, because they name NatureMask outright and do not use `this`.
 */
const { or, ofIndice } = NatureMask

/** Graphic kinds: what is drawn and designated. */
const drawn = {
  NAucunObjet: ofIndice(-1),
  NPointBase: ofIndice<CPointBase>(0),
  NPoint: ofIndice<CPt>(1),
  NPointLie: ofIndice<CPointLie>(2),
  NBarycentre: ofIndice<CPt>(3),
  NPointDansRepere: ofIndice<CPt>(4),
  NPointBaseEnt: ofIndice<CPt>(5),
  NPointParAffixe: ofIndice<CPt>(6),
  NPointLiePoint: ofIndice<CPt>(7),
  NMacro: ofIndice<CMacro>(8),
  NDroite: ofIndice<CDroite>(9),
  NVecteur: ofIndice<CVecteur>(10),
  NSegment: ofIndice<CSegment>(11),
  NDemiDroite: ofIndice<CDemiDroite>(12),
  NCercle: ofIndice<CCercle>(13),
  NMarqueAngle: ofIndice<CMarqueAngleAncetre>(14),
  NArc: ofIndice<CArcDeCercleAncetre>(15),
  NPolygone: ofIndice<CPolygone>(16),
  NSurface: ofIndice<CElementGraphique>(17),
  NLieu: ofIndice<CLieuDeBase>(18),
  NLieuDiscret: ofIndice<CElementGraphique>(19),
  NLigneBrisee: ofIndice<CLigneBrisee>(20),
  NLieuObjet: ofIndice<CElementGraphique>(21),
  NImage: ofIndice<CImage>(22),
  NGrapheSuiteRec: ofIndice<CElementGraphique>(23),
  NGrapheSuiteRecComplexe: ofIndice<CElementGraphique>(24),
  NCommentaire: ofIndice<CCommentaire>(25),
  NValeurAffichee: ofIndice<CAffLiePt>(26),
  NMarqueSegment: ofIndice<CMarqueSegment>(27),
  NObjetDuplique: ofIndice<CObjetDuplique>(28),
  NDemiPlan: ofIndice<CElementGraphique>(29),
  NRepere: ofIndice<CRepere>(30),
  NTransformation: ofIndice<CTransformation>(31),
  NBipoint: ofIndice<CBipoint>(32),
  NImpProto: ofIndice<CImplementationProto>(33),
  NPointInterieurPolygone: ofIndice<CPt>(34),
  NLatex: ofIndice<CLatex>(35),
  NPointInterieurCercle: ofIndice<CPt>(36),
  NEditeurFormule: ofIndice<CEditeurFormule>(37),
}

/**
 * Kinds 1 to 7 with 34 and 36, so the set spans both halves: `low` is 254 and `high` is 8 + 32 =
 * 40. Testing one half alone would miss the points inside polygons and circles.
 */
const NTtPointSaufPointBase = or(
  drawn.NPoint,
  drawn.NPointLie,
  drawn.NBarycentre,
  drawn.NPointDansRepere,
  drawn.NPointBaseEnt,
  drawn.NPointParAffixe,
  drawn.NPointLiePoint,
  drawn.NPointInterieurPolygone,
  drawn.NPointInterieurCercle,
)
const NTtPoint = or(drawn.NPointBase, NTtPointSaufPointBase)
/**
 * Vectors are kept apart because some unions take the other straight lines without them,
 * NTtObjPourTransf for one.
 */
const NTteDroiteSaufVect = or(drawn.NDroite, drawn.NSegment, drawn.NDemiDroite)
const NTteDroite = or(NTteDroiteSaufVect, drawn.NVecteur)
const NTtCercle = or(drawn.NCercle, drawn.NArc)
const NLigneOuPoly = or(drawn.NLigneBrisee, drawn.NPolygone)
/**
 * Linked points stay out here; NPointMobile is this set with NPointLie added.
 */
const NPointCapturableNonLie = or(
  drawn.NPointBase,
  drawn.NPointBaseEnt,
  drawn.NPointInterieurCercle,
  drawn.NPointInterieurPolygone,
)
/**
 * Each of these four sets contains the one before, so a kind added here also reaches the later
 * ones and whatever is built from them, such as NTtObjPourDup and NTtObjPourLieu.
 */
const NComouLatex = or(drawn.NCommentaire, drawn.NLatex)
const NComOuLatexOuAffVal = or(NComouLatex, drawn.NValeurAffichee)
const NAffLieAPointSaufImEd = or(NComOuLatexOuAffVal, drawn.NMacro)
const NAffLieAPoint = or(NAffLieAPointSaufImEd, drawn.NImage, drawn.NEditeurFormule)

/** Everything drawn that may be duplicated. */
const NTtObjPourDup = or(
  NTtPoint,
  NTteDroite,
  NTtCercle,
  NLigneOuPoly,
  NComOuLatexOuAffVal,
  drawn.NMarqueAngle,
  drawn.NLieu,
  drawn.NLieuDiscret,
  drawn.NLieuObjet,
  drawn.NImage,
  drawn.NGrapheSuiteRec,
  drawn.NGrapheSuiteRecComplexe,
  drawn.NMarqueSegment,
  drawn.NDemiPlan,
  drawn.NRepere,
  drawn.NEditeurFormule,
)
/**
 * Adds the two kinds that the list above leaves out. With NObjetDuplique, which only NTtObj adds,
 * this covers kinds 0 to 30 and 34 to 37; transformations, bipoints and NImpProto, 31 to 33, are
 * of none of these sets.
 */
const NTtObjSaufDuplique = or(NTtObjPourDup, drawn.NMacro, drawn.NSurface)

/**
 * Position and number agree up to 29; then the list jumps to 34, leaving out 30 to 33.
 * `indiceDeNature` computes the same order by arithmetic, so the two must change together. The
 * first thirty entries are new instances, to be compared by `equals` or `isOfNature`, not by
 * reference.
 */
const conversionNumeroNature: readonly NatureMask[] = [
  ...Array.from({ length: 30 }, (_, n) => ofIndice(n)),
  drawn.NPointInterieurPolygone,
  drawn.NLatex,
  drawn.NPointInterieurCercle,
  drawn.NEditeurFormule,
]

/**
 * Holds single kinds and unions side by side, so callers can pass either to `isOfNature`.
 * NTteDteSaufVecteur and NTteDroiteSaufVect are two names of one mask.
 */
export const ObjectNatures = {
  ...drawn,
  NTtPointSaufPointBase,
  NTtPoint,
  /** Every drawn kind. */
  NTtObj: or(NTtObjSaufDuplique, drawn.NObjetDuplique),
  NTtObjSaufDuplique,
  NTteDroite,
  NTteDroiteSaufVect,
  NTteDteSaufVecteur: NTteDroiteSaufVect,
  NObjLigne: or(
    NTteDroite,
    NTtCercle,
    NLigneOuPoly,
    drawn.NMarqueAngle,
    drawn.NLieu,
    drawn.NGrapheSuiteRec,
    drawn.NGrapheSuiteRecComplexe,
  ),
  NTtCercle,
  /** What shows its name beside it. */
  NObjNommable: or(NTtPoint, drawn.NDroite),
  NPointMobile: or(NPointCapturableNonLie, drawn.NPointLie),
  NPointCapturableNonLie,
  /** Texts at a point or at a place of their own. */
  NAffLieAPoint,
  NAffLieAPointSaufImEd,
  NComouLatex,
  NComOuLatexOuAffVal,
  NLigneOuPoly,
  /** What a locus of objects can trace. */
  NTtObjPourLieu: or(
    NTteDroite,
    NTtCercle,
    NLigneOuPoly,
    NComOuLatexOuAffVal,
    NTtPointSaufPointBase,
    drawn.NLieu,
    drawn.NLieuDiscret,
    drawn.NLieuObjet,
  ),
  NTtObjPourDup,
  /** What a transformation can map. */
  NTtObjPourTransf: or(
    NTtPoint,
    NTteDroiteSaufVect,
    NTtCercle,
    NLigneOuPoly,
    drawn.NLieu,
    drawn.NLieuDiscret,
  ),
  NObjGraphPourSourcesProto: or(NTtPoint, NTteDroite, NTtCercle, NLigneOuPoly, drawn.NLieu),

  /** The kinds that the pointer can designate, in the order of their counters in a hit test. */
  conversionNumeroNature,
  nombreTypesDesignables: conversionNumeroNature.length,
  indiceMacro: 8,
  /** Place of a designable kind in that order. */
  indiceDeNature(mask: NatureMask): number {
    // Takes the lowest kind and closes the gap of four: NLatex, 35, has place 31. The mask must
    // hold a kind from the list, since NRepere, 30, would give 26, the place of NValeurAffichee;
    // an empty mask gives -1. No `this` is used, so the function can be handed to `map`.
    const n = mask.indice()
    return n < 30 ? n : n - 4
  },
}

/** Calculation kinds: what has a value. A new one takes the number after the last, since figures store them. */
const computed = {
  NAucunCalcul: ofIndice(-1),
  NVariable: ofIndice<CVariableBornee>(0),
  NCalculReel: ofIndice<CCalcul>(1),
  NCalculReelConstant: ofIndice<CCalcul>(2),
  NSuiteRecurrenteReelle: ofIndice<CValDyn>(3),
  NSuiteRecurrenteComplexe: ofIndice<CValDyn>(4),
  NSolutionEquation: ofIndice<CValDyn>(5),
  NIntegrale: ofIndice<CValDyn>(6),
  NTestExistence: ofIndice<CValDyn>(7),
  NSommeIndicee: ofIndice<CValDyn>(8),
  NPartieReelle: ofIndice<CValDyn>(9),
  NPartieImaginaire: ofIndice<CValDyn>(10),
  NModule: ofIndice<CValDyn>(11),
  NArgument: ofIndice<CValDyn>(12),
  NMesureLongueur: ofIndice<CLongueur>(13),
  NMesureAngleNonOriente: ofIndice<CValDyn>(14),
  NMesureAngleOriente: ofIndice<CValDyn>(15),
  NMesureAbscisseSurDroite: ofIndice<CValDyn>(16),
  NMesureAbscisseRepere: ofIndice<CMesureX>(17),
  NMesureOrdonneeRepere: ofIndice<CValDyn>(18),
  NMesureLongueurLigne: ofIndice<CValDyn>(19),
  NMesureAirePolygone: ofIndice<CValDyn>(20),
  NCalculComplexe: ofIndice<CValDyn>(21),
  NFonction: ofIndice<CFonc>(22),
  NDerivee: ofIndice<CDerivee>(23),
  NFonctionComplexe: ofIndice<CFonc>(24),
  NMesureAffixe: ofIndice<CValDyn>(25),
  NRepere: ofIndice<CRepere>(26),
  NMesureCoefDir: ofIndice<CValDyn>(27),
  NMesureProduitScalaire: ofIndice<CValDyn>(28),
  NProduitIndice: ofIndice<CValDyn>(29),
  /** Shares its bit with the indexed product; every union that holds one also suits the other. */
  NAbsOrOrdMinMaxRep: ofIndice<CValDyn>(29),
  NFonction2Var: ofIndice<CValDyn>(30),
  NMatrice: ofIndice<CValDyn>(31),
  NFonction3Var: ofIndice<CValDyn>(32),
  NFonctionComplexe2Var: ofIndice<CValDyn>(33),
  NFonctionComplexe3Var: ofIndice<CValDyn>(34),
  NMaximumFonction: ofIndice<CValDyn>(35),
  NMinimumFonction: ofIndice<CValDyn>(36),
  NValRep: ofIndice<CValDyn>(37),
  NTestEquivalence: ofIndice<CValDyn>(41),
  NDeriveePartielle: ofIndice<CValDyn>(42),
  NTestDependanceVariable: ofIndice<CValDyn>(43),
  NTestNatureOperateur: ofIndice<CValDyn>(44),
  NSuiteRecurrenteComplexe2: ofIndice<CValDyn>(45),
  NSuiteRecurrenteReelle2: ofIndice<CValDyn>(46),
  NSuiteRecurrenteComplexe3: ofIndice<CValDyn>(47),
  NSuiteRecurrenteReelle3: ofIndice<CValDyn>(48),
  NTestFact: ofIndice<CValDyn>(49),
  NCalculMat: ofIndice<CValDyn>(50),
  NMatriceAleat: ofIndice<CValDyn>(51),
  NMatriceParForm: ofIndice<CValDyn>(52),
  NFonction4Var: ofIndice<CValDyn>(53),
  NFonctionComplexe4Var: ofIndice<CValDyn>(54),
  NFonction5Var: ofIndice<CValDyn>(55),
  NFonctionComplexe5Var: ofIndice<CValDyn>(56),
  NFonction6Var: ofIndice<CValDyn>(57),
  NFonctionComplexe6Var: ofIndice<CValDyn>(58),
  NMatriceDecomp: ofIndice<CValDyn>(59),
}

/**
 * The two-variable kind is 30, in `low`, and the others lie in `high`, since kinds for more
 * variables were given later numbers. Functions of one variable are not included.
 */
const NFoncPlusieursVar = or(
  computed.NFonction2Var,
  computed.NFonction3Var,
  computed.NFonction4Var,
  computed.NFonction5Var,
  computed.NFonction6Var,
)
const NFoncCPlusieursVar = or(
  computed.NFonctionComplexe2Var,
  computed.NFonctionComplexe3Var,
  computed.NFonctionComplexe4Var,
  computed.NFonctionComplexe5Var,
  computed.NFonctionComplexe6Var,
)
/**
 * A derivative counts as a real function of one variable, and a partial derivative, in the next
 * set, as one of several.
 */
const NFoncR1Var = or(computed.NFonction, computed.NDerivee)
const NFoncRNvar = or(NFoncPlusieursVar, computed.NDeriveePartielle)
const NTteFoncR = or(NFoncR1Var, NFoncRNvar)
const NTteFoncC = or(computed.NFonctionComplexe, NFoncCPlusieursVar)
const NTteFoncRouC = or(NTteFoncR, NTteFoncC)
/**
 * Differs from NTteFoncRouC by exactly two kinds, NDerivee and NDeriveePartielle. It is joined
 * from parts that lack them, because `or` cannot take a kind away.
 */
const NTteFoncRouCSaufDer = or(computed.NFonction, NFoncPlusieursVar, NTteFoncC)

/** Real values that have a name of their own, constants apart. */
const NTtCalcRNommeSaufConst = or(
  computed.NVariable,
  computed.NCalculReel,
  computed.NSolutionEquation,
  computed.NIntegrale,
  computed.NTestExistence,
  computed.NSommeIndicee,
  computed.NProduitIndice,
  computed.NPartieReelle,
  computed.NPartieImaginaire,
  computed.NModule,
  computed.NArgument,
  computed.NMesureAngleOriente,
  computed.NMesureAbscisseSurDroite,
  computed.NMesureAbscisseRepere,
  computed.NMesureOrdonneeRepere,
  computed.NMesureLongueurLigne,
  computed.NMesureAirePolygone,
  computed.NMesureCoefDir,
  computed.NMesureProduitScalaire,
  computed.NMaximumFonction,
  computed.NMinimumFonction,
  computed.NValRep,
  computed.NTestEquivalence,
  computed.NTestFact,
  computed.NTestDependanceVariable,
  computed.NTestNatureOperateur,
)
/**
 * Lengths and non-oriented angles are real values too, but are missing from the named ones above;
 * they come in here, and constants one step later in NTteValR.
 */
const NTteValRSaufConst = or(
  NTtCalcRNommeSaufConst,
  computed.NMesureLongueur,
  computed.NMesureAngleNonOriente,
)
const NTteValR = or(NTteValRSaufConst, computed.NCalculReelConstant)
/**
 * The same as NTteValR but for NMesureLongueur, so a length counts as a real value and yet not as
 * one for these texts.
 */
const NTteValRPourComDyn = or(
  NTtCalcRNommeSaufConst,
  computed.NCalculReelConstant,
  computed.NMesureAngleNonOriente,
)
/**
 * NMesureAffixe is a complex value but no NCalculComplexe, so it belongs here and not to
 * NCalcRouC.
 */
const NTteValC = or(computed.NCalculComplexe, computed.NMesureAffixe)
/**
 * All five lie in `high`, NMatrice as its bit 0, so a matrix never matches through `low`.
 */
const NTteMatrice = or(
  computed.NMatrice,
  computed.NMatriceAleat,
  computed.NMatriceParForm,
  computed.NCalculMat,
  computed.NMatriceDecomp,
)
const NTteSuiteRecR = or(
  computed.NSuiteRecurrenteReelle,
  computed.NSuiteRecurrenteReelle2,
  computed.NSuiteRecurrenteReelle3,
)
const NTteSuiteRecC = or(
  computed.NSuiteRecurrenteComplexe,
  computed.NSuiteRecurrenteComplexe2,
  computed.NSuiteRecurrenteComplexe3,
)
const NTteSuiteRec = or(NTteSuiteRecR, NTteSuiteRecC)
const NFoncouSuiteR = or(NTteFoncR, NTteSuiteRecR)
const NFoncouSuiteC = or(NTteFoncC, NTteSuiteRecC)
/**
 * Just the two kinds NCalculReel and NCalculComplexe: measures, constants and variables are of
 * neither. The next line adds functions other than derivatives, and NTtCalcouFoncRouC later adds
 * real constants.
 */
const NCalcRouC = or(computed.NCalculReel, computed.NCalculComplexe)
const NCalcouFoncParFormule = or(NCalcRouC, NTteFoncRouCSaufDer)
const NTteValPourComDynSaufFonc = or(NTteValRPourComDyn, NTteValC, NTteMatrice)
/**
 * Built on the named reals, so lengths and non-oriented angles, kinds 13 and 14, stay out although
 * they are of NTteValR.
 */
const NTtCalcNomme = or(
  NTtCalcRNommeSaufConst,
  computed.NCalculReelConstant,
  computed.NCalculComplexe,
  NTteFoncRouC,
  NTteSuiteRec,
  NTteMatrice,
)
/**
 * Measures, constants and derivatives are left out. The frame is too, so that callers can ask
 * without it; NObjCalcPourSourcesProto puts it back.
 */
const NObjCalcPourSourcesProtoSaufRep = or(
  NCalcRouC,
  NTteSuiteRec,
  computed.NVariable,
  NTteFoncRouCSaufDer,
  NTteMatrice,
)

/**
 * Here too single kinds and unions stand side by side, and some names share one mask. NAutreCalcul
 * takes two kinds away by intersection: variable and real calculation are bits 0 and 1, so `low`
 * of their union is 3 and its complement -4, while -1 keeps all of `high`. This holds only as long
 * as both kinds lie in `low`. NRepere is 26 here but 30 among the graphic kinds.
 */
export const CalcNatures = {
  ...computed,
  NFoncPlusieursVar,
  NFoncCPlusieursVar,
  NFoncR1Var,
  NFonctionReelle1Variable: NFoncR1Var,
  NTteFoncR,
  NTteFoncC,
  NTteFoncRouC,
  NTteFoncRouCSaufDer,
  NFoncRNvar,
  NFoncROuCompNvar: or(NFoncPlusieursVar, NFoncCPlusieursVar),
  /** Every real value. */
  NTteValR,
  NTteValRSaufConst,
  /** Real values that a text may show. */
  NTteValRPourComDyn,
  NTtCalcRNommeSaufConst,
  NAutreCalcul: or(
    NatureMask.and(
      NTteValRSaufConst,
      new NatureMask(~or(computed.NVariable, computed.NCalculReel).low, -1),
    ),
    computed.NMesureAffixe,
  ),
  NTteValC,
  NTteValROuC: or(NTteValR, NTteValC),
  NCalcRouC,
  NTteMatrice,
  NTteValOuFoncR: or(NTteValR, NFoncouSuiteR, NTteMatrice),
  NTteValPourComDynSaufFoncSaufComp: or(NTteValRPourComDyn, NTteMatrice),
  NTteValPourComDynSaufFonc,
  NTteValPourComDyn: or(NTteValPourComDynSaufFonc, NTteFoncRouC),
  NTteSuiteRecR,
  NTteSuiteRecC,
  NTteSuiteRec,
  NFoncouSuiteR,
  NFoncouSuiteC,
  /** Every calculation with a name. */
  NTtCalcNomme,
  NTtCalcNommeSaufConst: or(
    NTtCalcRNommeSaufConst,
    NTteValC,
    NTteFoncRouC,
    NTteSuiteRec,
    NTteMatrice,
  ),
  NCalcOuFoncNonConstante: or(NCalcRouC, NTteFoncRouC, computed.NCalculMat),
  NTtCalcouFoncRouC: or(NCalcouFoncParFormule, computed.NCalculReelConstant),
  NCalcouFoncParFormule,
  NCalculOuFonctionParFormule: NCalcouFoncParFormule,
  NTteValROuCOuFoncROuC: or(NTteValR, NTteValC, NFoncouSuiteC, NTteFoncR, NTteMatrice),
  /** Every numeric object. */
  NTtObjNum: or(NTteValR, NTteValC, NFoncouSuiteR, NFoncouSuiteC, computed.NRepere, NTteMatrice),
  NTtObjNumSaufConst: or(
    NTteValRSaufConst,
    NTteValC,
    NFoncouSuiteR,
    NFoncouSuiteC,
    computed.NRepere,
    NTteMatrice,
  ),
  NObjCalcPourSourcesProtoSaufRep,
  NObjCalcPourSourcesProto: or(NObjCalcPourSourcesProtoSaufRep, computed.NRepere),
}

/** What may stand for a point source of a construction: any point, but a linked one for its like. */
export function generalizePointNature(mask: NatureMask): NatureMask {
  // NBarycentre becomes NTtPoint, while NCercle comes back as it was. NTtPoint itself holds
  // NPointLie and so takes the unchanged way, with the same result.
  const { NTtPoint, NPointLie } = ObjectNatures
  return mask.isOfNature(NTtPoint) && !mask.isOfNature(NPointLie) ? NTtPoint : mask
}

/** What may stand for a numeric source of a construction. */
export function generalizeCalcNature(mask: NatureMask): NatureMask {
  // Only this kind is widened, to every real value with constants and measures. A mask that is
  // just a length or a variable matches none of the three tests and stays as narrow as it was.
  if (mask.isOfNature(CalcNatures.NCalculReel)) return NTteValR
  // Adds only NMesureAffixe as a possible source; a mask of that kind alone is not widened in
  // turn.
  if (mask.isOfNature(CalcNatures.NCalculComplexe)) return NTteValC
  // Any kind of matrix may stand for any other, whereas a function kind such as NFonction is
  // returned unchanged, so the source must be of that same kind.
  return mask.isOfNature(NTteMatrice) ? NTteMatrice : mask
}
