import { CDerivee } from '../../calculation/objects/derivatives'
import { CSuiteRec } from '../../calculation/objects/sequences'
import { StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { colours } from '../../objects/Builder'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { CGrapheSuiteRec } from '../../objects/display/sequenceGraphs'
import { CArcDeCercleDirect } from '../../objects/geometry/arcs'
import { CVecteur } from '../../objects/geometry/segments'
import { Graph } from './Graph'

const { first, second, faint } = colours

/** The point that a number of the figure leads along a curve. */
const led = { nom: 'M', couleur: second, motif: PointMotifs.grandRond }

/** The steps from term to term of u(n+1) = f(u(n)); `firstTerm` adds the first term, `a`. */
function cobweb(formula: string, firstTerm: (g: Graph) => void): Graph {
  const g = new Graph([284, 350], [76, 76])
  g.fonction('f', formula, 'x')
  // The terms go from the curve to the line of equal coordinates, and back.
  const [start, end] = ['xmin', 'xmax'].map(x => g.at(g.rep, x, x))
  g.line(start, end)
  g.curve('f')
  g.panel(12, 10, 228, 118)
  g.field('f', '#If#N(#Ix#N) = ', 16, 74, 20)
  firstTerm(g)
  g.slider('n', [1, 50, 1], 12, [28, 88])
  const suiteAssociee = g.add(CSuiteRec, {
    nomCalcul: 'u',
    fonctionAssociee: g.named('f'),
    nombreTermes: g.value('n+1'),
    premierTerme: g.value('a'),
  })
  g.add(CGrapheSuiteRec, { suiteAssociee, repereAssocie: g.rep, couleur: second })
  g.line(g.at(g.rep, 'a', '0'), g.at(g.rep, 'a', 'f(a)'), second)
  g.calculation('b', 'u(n)')
  g.result('b', [28, 100], '#Iu#N#L(#Val(n,0)) = #Val(b,6)', second)
  return g
}

export const graphs = {
  cour() {
    const g = new Graph([300, 220], [40, 40])
    g.fonction('f', '(x^3-9*x)/8', 'x')
    g.fonction('g', '2*cos(x)', 'x')
    g.curve('g', second)
    g.curve('f')
    g.onAxis('a', 2)
    g.calculation('b', 'f(a)')
    g.drop('a', 'b', first)
    g.panel(12, 10, 228, 94)
    g.field('f', '#If#N(#Ix#N) = ', 16, 74, 20)
    g.field('g', '#Ig#N(#Ix#N) = ', 16, 74, 48)
    g.result('b', [28, 78], '#If#N(#Val(a,2)) = #Val(b,3)', first)
    return g
  },

  courParam() {
    const g = new Graph([390, 200], [45, 45])
    g.fonction('f', '3*cos(t)', 't')
    g.fonction('g', '3*sin(2*t)', 't')
    g.calculation('a', '0')
    g.calculation('b', '2*pi')
    g.span('s', 'a', 'b')
    g.run('f(s)', 'g(s)')
    g.panel(12, 10, 228, 128)
    g.field('f', '#Ix#N(#It#N) = ', 16, 74, 20)
    g.field('g', '#Iy#N(#It#N) = ', 16, 74, 48)
    g.field('a', ' ', 4, 34, 78)
    g.field('b', ' ≤ #It#N ≤ ', 6, 134, 78)
    g.track('t', ['a', 'b'], [12, 100], [28, 120])
    const M = g.at(g.rep, 'f(t)', 'g(t)', led)
    for (const name of ['f', 'g'])
      g.add(CDerivee, { nomCalcul: `${name}'`, fonctionAssociee: g.named(name) })
    const end = g.at(g.rep, "f(t)+f'(t)/2", "g(t)+g'(t)/2")
    const style = g.style(StrokeStyle.styleTraitContinu, 2)
    g.add(CVecteur, { point1: M, point2: end, couleur: second, style, nomMasque: true })
    return g
  },

  courPol() {
    const g = new Graph([390, 200], [40, 40], 'circles')
    const { o } = g.rep
    g.fonction('f', '3*sin(2*t)', 't')
    g.calculation('b', '2*pi')
    g.span('s', '0', 'b')
    g.run('f(s)*cos(s)', 'f(s)*sin(s)')
    g.panel(12, 10, 228, 122)
    g.field('f', '#Ir#N(#It#N) = ', 16, 84, 20)
    g.field('b', '0 ≤ #It#N ≤ ', 6, 84, 48)
    g.track('t', ['0', 'b'], [10, 120], [28, 92])
    g.calculation('r', 'f(t)')
    g.result('r', [28, 104], '#Ir#N = #Val(r,3)', second)
    const M = g.at(g.rep, 'r*cos(t)', 'r*sin(t)', led)
    g.line(o, M, second, 0, 2)
    const [a, pointFinArc] = [g.at(g.rep, '0.8*dx', '0'), g.at(g.rep, 'cos(t)', 'sin(t)')]
    g.add(CArcDeCercleDirect, { o, a, pointFinArc, couleur: second })
    return g
  },

  graSuiteunfn() {
    const g = new Graph([56, 340], [36, 60])
    g.fonction('f', '3*n/(n+2)', 'n')
    g.curve('f', faint, 2, 'max(0,xs)')
    g.panel(360, 10, 228, 88)
    g.field('f', '#Iu#N(#In#N) = ', 16, 422, 20)
    g.slider('N', [1, 50, 1], 12, [376, 58])
    const rank = g.running('rank', 0, 50)
    g.add(CLieuDiscretParVariable, {
      pointATracer: g.at(g.rep, 'rank/(rank<=N)', 'f(rank)'),
      variableGeneratrice: rank,
      nombreDePoints: 51,
      motif: PointMotifs.rond,
      couleur: first,
    })
    g.calculation('n', g.stepping('n', g.rep, 4, ['0', 'N']))
    g.calculation('b', 'f(n)')
    g.drop('n', 'b', second)
    g.result('b', [376, 70], '#Iu#N(#Val(n,0)) = #Val(b,6)', second)
    return g
  },

  graSuitRecPrPt: () =>
    cobweb('2*sqrt(x)', g => {
      const look = { couleur: colours.handle, decX: 4, decY: -24 }
      g.text(g.onAxis('a', 0.3), '#Iu#N#L(0)', look)
      g.text(g.pin(28, 48), '#Iu#N#L(0) = #Val(a,3)')
    }),

  graSuitRecPrTer: () =>
    cobweb('3.2*x*(1-x/4)', g => {
      g.calculation('a', '0.4')
      g.field('a', '#Iu#N#L(0) = ', 6, 74, 48)
    }),
}
