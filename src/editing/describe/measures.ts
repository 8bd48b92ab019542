/*
 * Describes measures, values taken from frames and parts of complex numbers. A text says what is
 * measured and on what, then `valueLine` ends the long form with the value. Where a short form is
 * registered too, the long one mostly builds on it through `info(o)`. Tables serve the classes
 * whose texts differ by one word alone.
 */
import {
  CArgument,
  CModule,
  CPartieImaginaire,
  CPartieReelle,
} from '../../calculation/objects/derivatives'
import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from '../../calculation/objects/frameValues'
import {
  CLongueur,
  CMesureAbscisse,
  CMesureAffixe,
  CMesureAire,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
  CMesureCoefDir,
  CMesureLongueurLigne,
  CMesureX,
  CMesureY,
  CProduitScalaire,
} from '../../calculation/objects/measures'
import { ComplexNumber } from '../../calculation/tree/ComplexNumber'
import { CPolygone } from '../../objects/geometry/polygons'
import { say, T } from '../sentence'
import { extremites, getNom, nomSommets, nomSommetsPolygone } from './composedNames'
import { info, infoHist, lines, valueLine } from './infoHist'

const ofFrames = [
  [CAbscisseOrigineRep, 'AbsOrRep'],
  [COrdonneeOrigineRep, 'OrdOrRep'],
  [CUnitexRep, 'UnitexRep'],
  [CUniteyRep, 'UniteyRep'],
  [CAbsMaxRep, 'AbsMaxRep'],
  [CAbsMinRep, 'AbsMinRep'],
  [COrdMaxRep, 'OrdMaxRep'],
  [COrdMinRep, 'OrdMinRep'],
] as const
// One sentence for the whole table: the key chooses the words, and the frame is named through
// `getNom`.
for (const [type, key] of ofFrames) info.for(type, o => say`${o} : ${T[key]} ${getNom(o.rep)}`)

const coordinates = [
  [CMesureX, 'chinfo31'],
  [CMesureY, 'chinfo81'],
] as const
for (const [type, key] of coordinates)
  info.for(type, o =>
    lines(say`${o} : ${T[key]} ${o.pointMesure}`, say`${T.chinfo32} ${getNom(o.repereAssocie)}`),
  )
info.for(CMesureCoefDir, o =>
  lines(say`${o} : ${T.chinfo153} ${getNom(o.d)}`, say`${T.chinfo32} ${getNom(o.rep)}`),
)
info.for(CMesureAngleGeometrique, o => say`${o} : ${T.chinfo29} ${o}`)
// Here `o` is the point taken out of the measure, not the measure itself, hence `nomCalcul` for
// the name.
info.for(
  CMesureAngleOriente,
  ({ a, o, b, nomCalcul }) => say`${nomCalcul} : ${T.chinfo30} (${o}${a},${o}${b})`,
)
// One function does for these classes because `info(o)` looks up the short text of the object that
// it is given.
infoHist.for(
  [CAbscisseOrigineRep, CMesureX, CMesureCoefDir, CMesureAngleGeometrique, CMesureAngleOriente],
  o => lines(info(o), valueLine(o)),
)

info.for(CMesureAffixe, o =>
  lines(
    say`${o} : ${T.chinfo108} ${T.chinfo109} ${o.pointMesure}`,
    say`${T.chinfo110} ${getNom(o.repereAssocie)}`,
  ),
)
// `rendValeurComplexe` writes into the number handed to it, so a new one is made for each call and
// read only afterwards.
infoHist.for(CMesureAffixe, o => {
  const affixe = new ComplexNumber()
  o.rendValeurComplexe(affixe)
  return lines(info(o), valueLine(o, affixe.chaineValeurComplexe(8)))
})

info.for(CLongueur, o => say`${T.chinfo73} ${o.point1}${o.point2}`)
// The extra line appears only if this very object is the one that its list holds as unit of
// length; an equal length is not enough.
infoHist.for(CLongueur, o =>
  lines(
    say`${T.chinfo17} ${o}`,
    o.listeProprietaire.pointeurLongueurUnite === o ? T.ch34 : '',
    valueLine(o),
  ),
)
infoHist.for(CMesureAbscisse, o =>
  lines(
    say`${o} : ${T.absSurDroite} ${o.pointMesure}`,
    say`${T.repDeDroite} (${o.origine},${o.extremite})`,
    valueLine(o),
  ),
)
infoHist.for(CMesureAire, o =>
  lines(
    say`${o} : ${T.chinfo71} ${T.chinfo72} ${nomSommetsPolygone(o.polygoneAssocie)}`,
    valueLine(o),
  ),
)
// A polygon is a line too, but has a perimeter and is named by other means, so it is told apart
// first.
infoHist.for(CMesureLongueurLigne, o => {
  const { ligneAssociee: line } = o
  const measured =
    line instanceof CPolygone
      ? say`${T.perimetre} ${T.chinfo72} ${nomSommetsPolygone(line)}`
      : say`${T.chinfo73} ${T.chinfo74} ${nomSommets(line)}`
  return lines(say`${o} : ${measured}`, valueLine(o))
})
info.for(CProduitScalaire, o => say`${o} : ${T.chinfo157} ${extremites(o.vect1)}`)
// The short text names the first vector only; the second gets a line of its own here.
infoHist.for(CProduitScalaire, o =>
  lines(info(o), say`${T.chinfo158} ${extremites(o.vect2)}`, valueLine(o)),
)

const partsOfComplex = [
  [CPartieReelle, 'PartieReelle'],
  [CPartieImaginaire, 'PartieImaginaire'],
  [CModule, 'chinfo112'],
  [CArgument, 'Argument'],
] as const
for (const [type, key] of partsOfComplex)
  infoHist.for(type, o =>
    lines(say`${o} : ${T[key]} ${T.chinfo107} ${o.complexeAssocie}`, valueLine(o)),
  )
