import { TextTools } from '../../kernel/base/symbols'

const { grec, grecLatex, math, mathLatex, arrows, arrowsLatex } = TextTools

/** Signs that keyboards and clipboards give beside those of the palettes, and their commands. */
const others = `
  √surd ∈in ∋ni ∖setminus ⊆subseteq ⊇supseteq ⊊subsetneq ∠angle ∡measuredangle ∥parallel ∦nparallel
  ⟂perp ‖Vert ∣mid ∝propto ∘circ ⋅cdot ·cdot ÷div ±pm ∓mp ⩽leqslant ⩾geqslant ≪ll ≫gg ≢not\\equiv
  ⟨langle ⟩rangle ⌊lfloor ⌋rfloor ⌈lceil ⌉rceil ∴therefore ∵because ⊙odot △triangle □square ✓checkmark
  ⟶longrightarrow ⟵longleftarrow ⟹Longrightarrow ⟺Longleftrightarrow ↗nearrow ↘searrow ∆Delta
  ΘTheta ΛLambda ιiota υupsilon ςvarsigma ϕphi ϵepsilon ϑvartheta µmu
  ℝmathbb{R} ℕmathbb{N} ℤmathbb{Z} ℚmathbb{Q} ℂmathbb{C} ℙmathbb{P} ⋯cdots
`

const written = new Map([
  ...grec.map((sign, i) => [sign, grecLatex[i]] as const),
  ...math.map((sign, i) => [sign, mathLatex[i]] as const),
  ...arrows.map((sign, i) => [sign, arrowsLatex[i]] as const),
  ...others
    .trim()
    .split(/\s+/)
    .map(([sign, ...command]) => [sign, `\\${command.join('')} `] as const),
  ['−', '-'],
  ['′', "'"],
  ['″', "''"],
  // Narrow blanks.
  ['\u2009', '\\,'],
  ['\u202F', '\\,'],
])

const above = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿ'
const below = '₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₙ'
const onLine = '0123456789+-=()n'
const raised = new RegExp(`[${above}]+|[${below}]+`, 'g')

/** Words in Arabic, which have a command and a package of their own. */
const arabic = /[\u0600-\u06ff]+(?: +[\u0600-\u06ff]+)*/g

/** LaTeX stops at signs that it does not know: each becomes a command, which texts and formulas have. */
export const knownSigns = (latex: string): string =>
  latex
    .replace(raised, run => {
      const [place, signs] = above.includes(run[0]) ? ['^', above] : ['_', below]
      return `\\ensuremath{${place}{${[...run].map(sign => onLine[signs.indexOf(sign)]).join('')}}}`
    })
    .replace(arabic, '\\AR{$&}')
    .replace(/[^\p{ASCII}]/gu, sign => {
      const command = written.get(sign)
      return command === undefined ? sign : `\\ensuremath{${command}}`
    })
