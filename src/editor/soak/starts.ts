import { CFonc, CFoncNVar } from '../../calculation/objects/CCalcul'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CMesureAngleGeometrique } from '../../calculation/objects/measures'
import { construit } from '../../editing/userConstructions'
import { CLieuParVariable } from '../../objects/display/loci'
import { everything } from '../../objects/everything'
import { CDroiteParEq } from '../../objects/geometry/derivedLines'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CMacroApparition } from '../../objects/macros/showMacros'
import { CMacroIncrementationVariable } from '../../objects/macros/valueMacros'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { figures } from '../../player/figures/figures'
import { frameFigures } from '../../player/figures/frames'
import { Recipe } from '../../player/figures/Recipe'

/** A frame, a slider's panel, a formula to type, a button: what users find in figures. */
function workshop(): string {
  const r = frameFigures.orthonormal('degree', { grid: 'dots' })
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 9, valeurPas: 1, dialogueAssocie: true }
  r.add(CVariableBornee, { nomCalcul: 'a', ...bounds })
  r.add(CEditeurFormule, { calculAssocie: r.calculation('b', 'a+1'), xNom: 60, yNom: 80 })
  const hidden = [r.point(420, 380, { nom: 'H', masque: true })]
  r.add(CMacroApparition, { intitule: 'Show', xNom: 60, yNom: 140, listeAssociee: hidden })
  const [a, b] = [r.point(200, 300), r.point(300, 300)]
  r.onLine(r.segment(a, b), 0.3)
  const middle = r.add(CMilieu, { point1: a, point2: b })
  const results = [middle, r.add(CMilieu, { point1: a, point2: middle })]
  const proto = construit(r.list, [a, b], results)
  proto.nom = 'Middles'
  r.doc.tablePrototypes.push(proto)
  return r.code()
}

/** Numbers called by points that can have other names, and what is worked out of a formula once. */
function measured(): string {
  const r = frameFigures.orthonormal('degree', {})
  const [a, o, b] = ['A', 'V', 'B'].map((nom, i) =>
    r.point(200 + 90 * i, 300 - 80 * (i % 2), { nom }),
  )
  r.add(CMesureAngleGeometrique, { a, o, b })
  r.calculation('t', 'AVB/2')
  r.add(CCommentaire, { xNom: 40, yNom: 60, chaineCommentaire: '#Val(AVB,1) #Val(t,1)' })
  const calculAssocie = r.add(CFonc, {
    nomCalcul: 'f',
    chaineCalcul: 'x/2',
    calcul: r.formula('x/2', ['x']),
  })
  r.add(CEditeurFormule, { calculAssocie, affichageFormule: true, xNom: 60, yNom: 100 })
  const [rep] = r.list.col.filter(object => object instanceof CRepere)
  const equation = r.formula('y-f(x)', ['x', 'y'])
  r.add(CDroiteParEq, { rep, equation, fonction: equation })
  return r.code()
}

/** Dice and points that fall anew at a press, and a line by chance with a point on it. */
function dice(): string {
  const r = frameFigures.orthonormal('degree', {})
  const [rep] = r.list.col.filter(object => object instanceof CRepere)
  const n = r.add(CVariableBornee, { nomCalcul: 'n', valeurMaxi: 99, dialogueAssocie: true })
  const number = r.formula('a+intgr((b-a+1)*rand(0))', ['a', 'b'])
  r.add(CFoncNVar, { nomCalcul: 'number', nomsVariables: ['a', 'b'], calcul: number })
  for (const name of ['c', 'd']) r.calculation(name, 'number(1,6)+0*n')
  for (let k = 0; k < 3; k++) r.at(rep, 'number(-5,5)', 'number(-5,5)+0*n')
  const calculAssocie = r.add(CFonc, {
    nomCalcul: 'f',
    calcul: r.formula('number(-2,2)*x+number(0,3)', ['x']),
  })
  r.add(CEditeurFormule, { calculAssocie, affichageFormule: true, xNom: 60, yNom: 100 })
  const pointATracer = r.at(rep, 'n/10', 'f(n/10)')
  r.add(CLieuParVariable, { pointATracer, variableGeneratrice: n, nombreDePoints: 50 })
  r.at(rep, '2', 'f(2)')
  r.add(CCommentaire, { xNom: 40, yNom: 60, chaineCommentaire: '#Val(c) #Val(d)' })
  r.add(CMacroIncrementationVariable, { variableAssociee: n, intitule: 'Throw', yNom: 140 })
  return r.code()
}

/** The point between two others is to be constructed. */
function exercise(): string {
  const r = new Recipe()
  const [point1, point2] = [r.point(200, 200, { nom: 'A' }), r.point(400, 200, { nom: 'B' })]
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target] })
  return r.code()
}

/** What a seed begins with: a figure that comes with the program, or one of those above. */
export function start(seed: number): string {
  const names = Object.keys(figures)
  const ready = figures[names[seed % names.length]]
  const every = everything().getBase64Code()
  // Every third seed is a page: in time it meets them all.
  const turn = (seed + Math.floor(seed / 6)) % 6
  return [ready, workshop(), exercise(), every, measured(), dice()][turn]
}
