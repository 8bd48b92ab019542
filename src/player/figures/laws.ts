import { RgbaColor } from '../../kernel/base/colors'
import { centred, colours, hidden } from '../../objects/Builder'
import { CRepere } from '../../objects/geometry/frame'
import { Chart } from './Chart'
import { spoken } from './families'

const { first, second, soft } = colours
const pale = RgbaColor.colorWithOpacity(first, 0.3)
const veil = RgbaColor.colorWithOpacity(second, 0.35)

/** Places of what stands above a chart. */
const left = [26, 54, 82].map(y => [24, y, 180] as const)
const right = [17, 45, 73].map(y => [330, y] as const)

/** The probability `s` between two bounds. */
const between = '#IP#N(#Val(a,4) ≤ #IX#N ≤ #Val(b,4)) = #Val(s,4)'

const bell = 'exp(-((x-μ)/σ)^2/2)/(σ*sqrt(2*pi))'
const standardBell = 'exp(-x^2/2)/sqrt(2*pi)'

/** Two bounds may be dragged past each other. */
function inOrder(c: Chart): void {
  c.calculation('a', 'min(u,v)')
  c.calculation('b', 'max(u,v)')
}

/** The page of a binomial law, whose function `P` gives the probability of a whole number. */
function binomial(n: number, p: number) {
  const c = new Chart()
  c.slider('n', [1, 100, 1], n, left[0])
  c.slider('p', [0, 1, 0.01], p, left[1])
  c.fonction('P', 'ncr(n,k)*p^k*(1-p)^(n-k)', 'k')
  c.calculation('mode', 'min(n,intgr((n+1)*p))')
  // Below 8 the numbers on the axis would not be whole.
  c.scale({ xmin: '-0.7', xmax: 'max(n,8)+0.7', ymax: '1.1*P(mode)' })
  // From 0 to `n` in as many steps: what lies beyond takes no time.
  const part = c.running('part', 0, 1)
  c.calculation('k', 'intgr(n*part+0.5)')
  c.calculation('Pk', 'P(k)')
  /** The columns of the numbers that pass a test. */
  const bars = (test: string, width: number, couleur: RgbaColor) => {
    const [from, to] = ['-', '+'].map(sign => `k${sign}${width / 2}`)
    c.repeat(part, c.bar(from, to, `Pk/(${test})`, couleur), 'n+1')
  }
  /** Bounds `a` and `b` that are dragged along the axis, in any order. */
  const bounds = (low: number, high: number) => {
    c.step({ u: low, v: high }, 'n')
    inOrder(c)
    c.calculation('s', 'somme(P(i),i,a,b,1)')
  }
  return { c, bars, bounds }
}

/** The page of a normal law with typed `μ` and `σ`: the frame shows all of it, in round numbers. */
function normal(mean: string, deviation: string): Chart {
  const c = new Chart()
  c.calculation('μ', mean)
  c.calculation('σ', deviation)
  c.field('μ', 'μ = ', 6, 54, 16)
  c.field('σ', 'σ = ', 6, 158, 16)
  c.fonction('f', `${bell}/(σ>0)`, 'x')
  // The frame stays where there is no such law: 0 is where many a decimal number begins.
  c.calculation('d', 'si(σ>0,σ,1)')
  c.calculation('w', c.nice('w', '4*d'))
  c.calculation('m', 'w/5*intgr(5*μ/w+0.5)')
  c.scale({ xmin: 'm-1.1*w', xmax: 'm+1.1*w', ymax: c.nice('ymax', '1.05/d/sqrt(2*pi)') })
  return c
}

/**
 * The bound `u` below which a standard normal number lies with the probability `q`; `g` is its density.
 * It is dragged along: two steps from a good guess take a twentieth of a search between two numbers.
 */
function quantile(c: Chart): void {
  c.fonction('g', standardBell, 'x')
  const guess = 'x-(2.515517+0.802853*x+0.010328*x^2)/(1+1.432788*x+0.189269*x^2+0.001308*x^3)'
  c.fonction('guess', guess, 'x')
  c.calculation('z', 'si(q<0.5,-1,1)*guess(sqrt(-2*ln(min(q,1-q))))')
  c.fonction('nearer', 'x-(0.5+integrale(g(t),t,0,x)-q)/g(x)', 'x')
  c.calculation('u', 'nearer(nearer(z))')
}

interface IntervalTexts {
  readonly interval: string
  readonly inside: string
  readonly outside: string
}

/** The frequencies that a sample has at a given level, and one that is dragged. */
function interval({ interval, inside, outside }: IntervalTexts): Chart {
  const { c, bars } = binomial(50, 0.4)
  c.slider('c', [80, 99, 1], 95, left[2])
  // The probabilities of 0 to n, and their sums so far.
  c.row('R', 'P(j-1)', 'n+1')
  c.row('F', 'somme(R(1,m),m,1,j,1)', 'n+1')
  const count = (test: string) => `somme(F(1,j)${test},j,1,n+1,1)`
  c.calculation('a', count('<=(1-c/100)/2'))
  c.calculation('b', count('<(1+c/100)/2'))
  bars('1', 0.8, pale)
  bars('a<=k&k<=b', 0.8, first)
  c.base()
  c.step({ k0: 26 }, 'n')
  c.calculation('f', 'k0/n')
  c.calculation('low', 'a/n')
  c.calculation('high', 'b/n')
  c.text(c.pin(...right[0]), interval, { couleur: first })
  c.text(c.pin(...right[1]), '#If#N = #Val(k0,0)/#Val(n,0) = #Val(f,3)')
  c.textWhile('a<=k0&k0<=b', right[2], inside, { couleur: colours.third })
  c.textWhile('k0<a|k0>b', right[2], outside, { couleur: colours.handle })
  return c
}

interface ApproximationTexts {
  readonly binomial: string
  readonly normal: string
  readonly poor: string
}

/** The columns of a binomial law under the curve of the normal one with its mean and deviation. */
function approximation(texts: ApproximationTexts): Chart {
  const { c, bars, bounds } = binomial(30, 0.4)
  bounds(10, 15)
  bars('1', 1, pale)
  bars('a<=k&k<=b', 1, pale)
  c.calculation('μ', 'n*p')
  c.calculation('σ', 'sqrt(n*p*(1-p))')
  c.fonction('f', bell, 'x')
  for (const end of ['a-0.5', 'b+0.5'])
    c.line(c.at(c.rep, end, '0'), c.at(c.rep, end, `f(${end})`), second, 0, 2)
  c.curve('f', second)
  c.base()
  // Half a unit on both sides, as wide as the columns are.
  c.calculation('t', 'integrale(f(x),x,a-0.5,b+0.5)')
  c.text(c.pin(...right[0]), '#IP#N(#Val(a,0) ≤ #IX#N ≤ #Val(b,0))')
  c.text(c.pin(...right[1]), `${texts.binomial} #Val(s,4)`, { couleur: first })
  c.textWhile('t=t', right[2], `${texts.normal} #Val(t,4)`, { couleur: second })
  const look = { couleur: colours.handle, taillePolice: 13 }
  c.textWhile('n*p<5|n*(1-p)<5', [24, 90], texts.poor, look)
  return c
}

/** The bound that a given probability has under a normal law: on its left, on its right, or in the middle. */
function inverse(caption: string): Chart {
  const c = normal('0', '1')
  c.slider('p', [0.005, 0.995, 0.005], 0.9, left[1])
  const beside = { alignementVertical: centred.alignementVertical, decX: 14 }
  const choices = ['#IX#N ≤ #It', '#IX#N ≥ #It', 'μ − #It#N ≤ #IX#N ≤ μ + #It']
  const places = choices.map((text, k) => {
    const place = c.pin(336, 24 + 24 * k)
    c.text(place, `#IP#N(${text}#N) = #Ip`, beside)
    return place
  })
  c.line(places[0], places[2], colours.faint, 0, 3)
  const [o, i] = places
  const rep = c.add(CRepere, { o, i, j: c.pin(360, 24), ...hidden })
  c.calculation('c', c.stepping('c', rep, 0, ['0', '2']))
  c.calculation('q', 'si(c=0,p,si(c=1,1-p,(1+p)/2))')
  quantile(c)
  c.calculation('t', 'σ*u+si(c=2,0,μ)')
  c.calculation('a', 'si(c=0,xmin,si(c=1,t,μ-t))')
  c.calculation('b', 'si(c=0,t,si(c=1,xmax,μ+t))')
  c.area('f', 'a', 'b', pale)
  c.curve('f')
  c.base()
  c.textWhile('σ>0', [24, 74], `${caption}#It#N = #Val(t,4)`, { couleur: first })
  return c
}

export const laws = {
  loiBin() {
    const { c, bars, bounds } = binomial(20, 0.4)
    bounds(6, 10)
    bars('1', 0.8, pale)
    bars('a<=k&k<=b', 0.8, first)
    c.base()
    c.calculation('E', 'n*p')
    c.calculation('σ', 'sqrt(n*p*(1-p))')
    c.text(c.pin(...right[0]), between, { couleur: first })
    c.text(c.pin(...right[1]), 'E(#IX#N) = #Val(E,2)     σ = #Val(σ,3)')
    return c
  },

  loiExp() {
    const c = new Chart()
    c.slider('λ', [0.1, 3, 0.1], 0.5, left[0])
    c.fonction('f', 'λ*exp(-λ*x)', 'x')
    c.scale({ xmin: '0', xmax: '10', ymax: c.nice('ymax', 'λ') })
    c.slide({ u: 0.1, v: 0.4 })
    inOrder(c)
    c.area('f', 'a', 'b', pale)
    c.curve('f')
    c.base()
    c.calculation('s', 'exp(-λ*a)-exp(-λ*b)')
    c.calculation('E', '1/λ')
    c.text(c.pin(...right[0]), between, { couleur: first })
    c.text(c.pin(...right[1]), 'E(#IX#N) = 1/λ = #Val(E,3)')
    c.line(c.at(c.rep, 'E/(E<=xmax)', '0'), c.at(c.rep, 'E', 'f(E)'), second, 1)
    return c
  },

  loiNorm() {
    const c = normal('0', '1')
    c.slide({ u: 5 / 11, v: 7.5 / 11 })
    inOrder(c)
    c.area('f', 'a', 'b', pale)
    c.curve('f')
    const k = c.running('k', -3, 3)
    const [x, y] = ['μ+k*σ', 'f(μ+k*σ)']
    c.repeat(k, c.line(c.at(c.rep, x, '0'), c.at(c.rep, x, y), soft, 1))
    c.base()
    c.calculation('s', 'integrale(f(x),x,a,b)')
    c.textWhile('σ>0', right[0], between, { couleur: first })
    return c
  },

  loiNormeualpha() {
    const c = new Chart()
    c.slider('α', [0.005, 0.5, 0.005], 0.05, left[0])
    c.scale({ xmin: '-4', xmax: '4', ymax: '0.45' })
    c.calculation('q', '1-α/2')
    quantile(c)
    c.area('g', '-u', 'u', pale)
    c.area('g', '-4', '-u', veil)
    c.area('g', 'u', '4', veil)
    c.curve('g')
    c.base()
    c.calculation('c', '1-α')
    c.text(c.pin(...right[0]), '#Iu#N#L(α) = #Val(u,4)')
    c.text(c.pin(...right[1]), '#IP#N(−#Iu#N#L(α) ≤ #IX#N ≤ #Iu#N#L(α)) = 1 − α = #Val(c,3)', {
      couleur: first,
    })
    return c
  },

  loiBinIntConf: spoken(interval, {
    fr: {
      interval: 'Intervalle à #Val(c,0) % : [#Val(low,3) ; #Val(high,3)]',
      inside: '#If#N est dans l’intervalle',
      outside: '#If#N est hors de l’intervalle',
    },
    en: {
      interval: '#Val(c,0)% interval: [#Val(low,3), #Val(high,3)]',
      inside: '#If#N lies inside the interval',
      outside: '#If#N lies outside the interval',
    },
    es: {
      interval: 'Intervalo al #Val(c,0) %: [#Val(low,3) ; #Val(high,3)]',
      inside: '#If#N está dentro del intervalo',
      outside: '#If#N está fuera del intervalo',
    },
  }),

  loiBinApp: spoken(approximation, {
    fr: {
      binomial: 'Loi binomiale :',
      normal: 'Loi normale :',
      poor: 'Approximation déconseillée : #Inp#N < 5 ou #In#N(1 − #Ip#N) < 5',
    },
    en: {
      binomial: 'Binomial distribution:',
      normal: 'Normal distribution:',
      poor: 'Poor approximation: #Inp#N < 5 or #In#N(1 − #Ip#N) < 5',
    },
    es: {
      binomial: 'Distribución binomial:',
      normal: 'Distribución normal:',
      poor: 'Mala aproximación: #Inp#N < 5 o #In#N(1 − #Ip#N) < 5',
    },
  }),

  loiNormInv: spoken(inverse, { fr: 'Borne : ', en: '' }),
}
