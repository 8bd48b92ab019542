import { RgbaColor } from '../../kernel/base/colors'
import { CLieuParVariable } from '../../objects/display/loci'
import { CSurfaceLieuDeuxPoints } from '../../objects/display/locusSurfaces'
import { CCercleOA } from '../../objects/geometry/circles'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { centred } from './Builder'
import { spoken } from './families'
import { colours, handle, Page } from './Page'

const sectors = [
  colours.first,
  colours.second,
  colours.third,
  new RgbaColor(126, 87, 194),
  new RgbaColor(0, 151, 167),
  new RgbaColor(194, 24, 91),
  new RgbaColor(141, 110, 99),
  new RgbaColor(96, 125, 139),
]

/** Where the first sector begins: a point that is dragged round the pie, or the left end of a half one. */
function start(p: Page, half: boolean) {
  const rep = half ? p.plane(400, 300, 180) : p.plane(400, 205, 150)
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
  const t = p.running('t', 0, 90)
  /** A place at a distance from the centre, after a part of the whole. */
  const at = (radius: string, part: string) => {
    const angle = `(${half ? 180 : 360}*(${part}))`
    const [c, s] = [`cos${angle}`, `sin${angle}`]
    return p.at(rep, `${radius}*(x0*${c}+y0*${s})`, `${radius}*(y0*${c}-x0*${s})`)
  }
  sectors.forEach((couleur, k) => {
    const [before, part] = [`s${k}`, `p${k + 1}`]
    if (k === 0) p.calculation('s0', '0')
    p.calculation(part, `${positive(String(k + 1))}/T`)
    p.calculation(`s${k + 1}`, `${before}+${part}`)
    const bord = p.add(CLieuParVariable, {
      ...{ pointATracer: at('1', `${before}+${part}*t/90`), variableGeneratrice: t },
      ...{ nombreDePoints: 91, masque: true },
    })
    p.add(CSurfaceLieuDeuxPoints, { bord, point1: rep.o, point2: rep.o, couleur })
    p.calculation(`q${k + 1}`, `100*${part}`)
    const label = at(`0.7/(${part}>=0.04)`, `${before}+${part}/2`)
    p.text(label, `#Val(q${k + 1},1) %`, { ...centred, couleur: RgbaColor.white, taillePolice: 14 })
    p.swatch(30, 64 + 25 * k, couleur, `${k + 1}<=n`)
  })
  sectors.forEach((_, k) => {
    p.line(rep.o, at(`1/(p${k + 1}>0&p${k + 1}<1)`, `s${k}`), RgbaColor.white, 0, 2)
  })
  p.text(p.pin(24, 268), `${caption} #Val(T,2)`)
  return p
}

/** "Total" is the same word in all three languages, but a French colon stands apart. */
const captions = { fr: 'Total :', en: 'Total:' }

export const pies = {
  diagrammeCir: spoken(caption => pie(caption), captions),
  diagrammeSemiCir: spoken(caption => pie(caption, true), captions),
}
