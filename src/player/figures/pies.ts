import { RgbaColor } from '../../kernel/base/colors'
import { centred, colours, flatAngle, handle } from '../../objects/Builder'
import { CLieuParVariable } from '../../objects/display/loci'
import { CSurfaceLieuDeuxPoints } from '../../objects/display/locusSurfaces'
import { CCercleOA } from '../../objects/geometry/circles'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { spoken } from './families'
import { Page, type TextLook } from './Page'

const white = RgbaColor.white

/** Fills, dark and light in turn so that they differ in print too, and what can be read on them. */
const sectors = [
  [colours.first, white],
  [colours.second, colours.ink],
  [new RgbaColor(31, 97, 65), white],
  [new RgbaColor(196, 176, 232), colours.ink],
  [new RgbaColor(150, 24, 72), white],
  [new RgbaColor(127, 205, 214), colours.ink],
  [new RgbaColor(109, 76, 65), white],
  [new RgbaColor(200, 208, 213), colours.ink],
] as const

/** Where the first sector begins: a point that is dragged round the pie, or the left end of a half one. */
function start(p: Page, half: boolean) {
  const rep = half ? p.plane(378, 292, 182) : p.plane(400, 205, 150)
  if (half) {
    p.calculation('x0', '-1')
    p.calculation('y0', '0')
    return rep
  }
  const a = p.at(rep, '0', '1.1')
  const cercleLie = p.add(CCercleOA, { o: rep.o, a, couleur: colours.faint })
  const at = { cercleLie, abscisse: Math.PI / 2, nomMasque: true, ...handle }
  p.coordinates(rep, p.add(CPointLieCercle, at), "x'", "y'")
  p.calculation('x0', "x'/1.1")
  p.calculation('y0', "y'/1.1")
  return rep
}

/** Typed numbers as sectors, clockwise. */
function pie(caption: string, half = false): Page {
  const p = new Page('degree')
  p.slider('n', [1, 8, 1], 4, [24, 26])
  p.cells('v', [12, 8, 6, 4, 3, 3, 2, 2], 'n', [46, 56], 1)
  const positive = (j: string) => `max(0,v(1,${j}))*(${j}<=n)`
  p.calculation('T', `somme(${positive('j')},j,1,8,1)`)
  const rep = start(p, half)
  // A place at a distance from the centre, after a part of the whole.
  const [c, d] = ['cos', 'sin'].map(ratio => `${ratio}(${half ? '' : '2*'}${flatAngle}*y)`)
  p.fonction('across', `x*(x0*${c}+y0*${d})`, 'x', 'y')
  p.fonction('up', `x*(y0*${c}-x0*${d})`, 'x', 'y')
  const at = (radius: string, part: string) =>
    p.at(rep, `across(${radius},${part})`, `up(${radius},${part})`)
  const t = p.running('t', 0, 90)
  sectors.forEach(([couleur, ink], k) => {
    const [before, part] = [`s${k}`, `p${k + 1}`]
    if (k === 0) p.calculation('s0', '0')
    p.calculation(part, `${positive(String(k + 1))}/T`)
    p.calculation(`s${k + 1}`, `${before}+${part}`)
    const bord = p.add(CLieuParVariable, {
      pointATracer: at('1', `${before}+${part}*t/90`),
      variableGeneratrice: t,
      nombreDePoints: 91,
      masque: true,
    })
    p.add(CSurfaceLieuDeuxPoints, { bord, point1: rep.o, point2: rep.o, couleur })
    p.calculation(`q${k + 1}`, `100*${part}`)
    // A sector holds its value and percentage, a narrow one only that; beside the narrowest it stands.
    const [arc, isWide, middle] = [`l${k + 1}`, `w${k + 1}`, `m${k + 1}`]
    p.calculation(arc, `${half ? 400 : 660}*${part}`)
    p.calculation(isWide, `${arc}>=si(v${k + 1}<10000,50,100)`)
    p.calculation(middle, `${before}+${part}/2`)
    const write = (test: string, radius: number, text: string, look: TextLook) =>
      p.text(at(`${radius}/(${test})`, middle), text, { ...centred, taillePolice: 13, ...look })
    const share = `#Val(q${k + 1},1) %`
    write(isWide, 0.7, `#Val(v${k + 1},2)`, { couleur: ink, taillePolice: 16, decY: -8 })
    write(isWide, 0.7, share, { couleur: ink, decY: 9 })
    write(`${arc}>=28&${isWide}=0`, 0.75, share, { couleur: ink })
    write(`${arc}>=14&${arc}<28`, half ? 1.1 : 1.21, share, {})
    p.swatch(30, 64 + 25 * k, couleur, `${k + 1}<=n`)
  })
  sectors.forEach((_, k) => {
    p.line(rep.o, at(`1/(p${k + 1}>0&p${k + 1}<1)`, `s${k}`), white, 0, 2)
  })
  p.text(p.at(p.plane(24, 62, 1), '0', '-25*n'), `${caption} #Val(T,2)`)
  return p
}

/** "Total" is the same word in all three languages, but a French colon stands apart. */
const captions = { fr: 'Total :', en: 'Total:' }

export const pies = {
  diagrammeCir: spoken(caption => pie(caption), captions),
  diagrammeSemiCir: spoken(caption => pie(caption, true), captions),
}
