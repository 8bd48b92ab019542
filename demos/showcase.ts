/*
 * Builds one figure step by step with a Recipe and returns its code. The bounded variable a feeds
 * the function f, the point x on the axis gives the measure x1, and M at (x1, f(x1)) traces the
 * curve as x moves; the texts, the formula field and the animation button refer to these same
 * objects. Objects are made from those before them, so the order of the steps matters. A triangle
 * with its surface, its angle mark and a blinking button stands apart from this chain.
 */
import { CFonc } from '../src/calculation/objects/CCalcul'
import { CVariableBornee } from '../src/calculation/objects/CVariableBornee'
import { CMesureX } from '../src/calculation/objects/measures'
import { RgbaColor } from '../src/kernel/base/colors'
import { FillStyles, MarkStyles } from '../src/kernel/base/styles'
import { FrameStyle } from '../src/kernel/base/values'
import { CMarqueAngleGeometrique } from '../src/objects/display/angleMarks'
import { CLieuDePoints } from '../src/objects/display/loci'
import { CSurfaceLieuDroite } from '../src/objects/display/locusSurfaces'
import { CSurfacePolygone } from '../src/objects/display/surfaces'
import { CPointDansRepere } from '../src/objects/geometry/derivedPoints'
import type { CRepere } from '../src/objects/geometry/frame'
import { CDroiteAB } from '../src/objects/geometry/lines'
import { CMacroAnimationPointLie } from '../src/objects/macros/animations'
import { CMacroClignotement } from '../src/objects/macros/showMacros'
import { CCommentaire } from '../src/objects/texts/CCommentaire'
import { CEditeurFormule } from '../src/objects/texts/CEditeurFormule'
import { CLatex } from '../src/objects/texts/CLatex'
import { frameFigures } from '../src/player/figures/frames'

const red = new RgbaColor(190, 40, 40)

/** A figure with something of everything: a curve to explore, live texts, buttons. */
export function showcase(): string {
  const r = frameFigures.orthonormal('degree', { grid: 'dots' })
  const repereAssocie = r.list.getByTag('rep') as CRepere
  // The frame figure brings its own lines. The first one in the list serves as the axis, both to
  // carry x and to bound the surface.
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const bounds = { valeur: 1, valeurMini: -3, valeurMaxi: 3, valeurPas: 0.5 }
  r.add(CVariableBornee, { ...bounds, nomCalcul: 'a', dialogueAssocie: true })
  // In degrees, sin(60*x) repeats every 6 units: with a = 1, f(1.5) = sin(90) + 0.5 = 1.5.
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*sin(60*x)+x/3' })
  const x = r.onLine(axis, 2, { nom: 'x' })
  r.add(CMesureX, { nomCalcul: 'x1', pointMesure: x, repereAssocie })
  // M depends on x only through the calculation x1. This dependence is what gives it a locus when
  // x moves.
  const pointATracer = r.add(CPointDansRepere, {
    rep: repereAssocie,
    abs: r.value('x1'),
    ord: r.value('f(x1)'),
    nom: 'M',
  })
  const samples = { nombreDePoints: 300, style: r.style(0, 2), couleur: red }
  const bord = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: x, ...samples })
  const light = RgbaColor.colorWithOpacity(red, 0.12)
  r.add(CSurfaceLieuDroite, { bord, droiteAssociee: axis, couleur: light })

  const text = { xNom: 430, taillePolice: 17, effacementFond: true }
  r.add(CLatex, { ...text, yNom: 24, chaineCommentaire: 'f(x)=\\For{f}' })
  const comment = 'Faites glisser #Gx#N : f(#Val(x1)) = #Val(y1)\nou changez #Ga#N avec son panneau'
  // The text added next shows #Val(y1), so y1 has to be in the figure first.
  r.calculation('y1', 'f(x1)')
  r.add(CCommentaire, {
    ...text,
    yNom: 80,
    taillePolice: 15,
    encadrement: FrameStyle.Simple,
    couleurFond: new RgbaColor(255, 251, 230),
    chaineCommentaire: comment,
  })
  const field = { calculAssocie: f, affichageTempsReel: true, nbcol: 22 }
  r.add(CEditeurFormule, { ...field, xNom: 490, yNom: 140, taillePolice: 16 })

  const [p, q, t] = [
    r.point(90, 470, { nom: 'P' }),
    r.point(250, 520, { nom: 'Q' }),
    r.point(200, 380, { nom: 'T' }),
  ]
  const triangle = r.polygon(p, q, t)
  const green = new RgbaColor(0, 120, 60)
  r.add(CSurfacePolygone, {
    bord: triangle,
    styleRemplissage: FillStyles.haut45,
    couleur: green,
  })
  // The vertex of the marked angle is P, passed as o; its sides go to Q and T.
  r.add(CMarqueAngleGeometrique, {
    a: q,
    o: p,
    b: t,
    rayon: 28,
    styleMarque: MarkStyles.marquePleine1Trait,
    couleur: new RgbaColor(0, 0, 200, 0.25),
  })
  const button = { xNom: 20, taillePolice: 16 }
  const run = { nombrePointsPourAnimation: 120, frequenceAnimationMacro: 20 }
  r.add(CMacroAnimationPointLie, {
    ...button,
    ...run,
    yNom: 20,
    intitule: 'Animer x',
    pointLieAssocie: x,
  })
  const blink = { intitule: 'Clignoter', listeAssociee: [triangle], dureeAnimation: 30 }
  r.add(CMacroClignotement, { ...button, ...blink, yNom: 52 })
  return r.code()
}
