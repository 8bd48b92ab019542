import { TextTools } from '../../kernel/base/symbols'
import { literal } from './formulas'

const { grec, grecLatex, math, mathLatex, arrows, arrowsLatex } = TextTools

/** Signs that keyboards and clipboards give beside those of the palettes, and their commands. */
const others = `
  √surd ∈in ∋ni ∖setminus ⊆subseteq ⊇supseteq ⊊subsetneq ∠angle ∡measuredangle ∥parallel ∦nparallel
  ⟂perp ‖Vert ∣mid ∝propto ∘circ ⋅cdot ·cdot ÷div ±pm ∓mp ⩽leqslant ⩾geqslant ≪ll ≫gg ≢not\\equiv
  ⟨langle ⟩rangle ⌊lfloor ⌋rfloor ⌈lceil ⌉rceil ∴therefore ∵because ⊙odot △triangle □square ✓checkmark
  ⟶longrightarrow ⟵longleftarrow ⟹Longrightarrow ⟺Longleftrightarrow ↗nearrow ↘searrow ∆Delta
  ΘTheta ΛLambda ιiota υupsilon ςvarsigma ϕphi ϵepsilon ϑvartheta µmu
  ℝmathbb{R} ℕmathbb{N} ℤmathbb{Z} ℚmathbb{Q} ℂmathbb{C} ℙmathbb{P} ⋯cdots ⋮vdots ⋱ddots
  ∄nexists ∤nmid ⊢vdash ⊨models ∙bullet ●bullet ○bigcirc ■blacksquare ▪blacksquare □square ◆blacklozenge
  ◊lozenge ◇lozenge ★bigstar ☆star ▲blacktriangle ▼blacktriangledown ▶blacktriangleright
  ◀blacktriangleleft ▷triangleright ◁triangleleft ▽triangledown ♠spadesuit ♥heartsuit ♦diamondsuit
  ♣clubsuit ✔checkmark ⌀varnothing ∬iint ∮oint ℵaleph ℏhbar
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

/** Letters and punctuation that LaTeX has without more packages. */
const ofLatex =
  /^[\xa0-\u017f\u0218-\u021b\u200c\u2010-\u2026\u2030\u2039\u203a\u2044\u20ac\u2103\u2116\u2122]$/

function command(sign: string): string {
  const known = written.get(sign)
  if (known !== undefined) return `\\ensuremath{${known}}`
  if (ofLatex.test(sign)) return sign
  // What cannot be seen, such as the choice between a sign and its picture.
  if (/\p{DI}/u.test(sign)) return '{}'
  const parts = sign.normalize('NFKD')
  if (/[①-⑨]/.test(sign)) return `\\text{\\textcircled{${parts}}}`
  if (/^[\x20-\x7e\u2044]+$/.test(parts)) return `\\text{${literal(parts)}}`
  // What other alphabets have is for the user's own packages.
  return /\p{S}/u.test(sign) ? '\\ensuremath{\\square }' : sign
}

/** LaTeX stops at signs that it does not know: each becomes a command, which texts and formulas have. */
export const knownSigns = (latex: string): string =>
  latex
    .normalize('NFC')
    .replace(raised, run => {
      const [place, signs] = above.includes(run[0]) ? ['^', above] : ['_', below]
      return `\\ensuremath{${place}{${[...run].map(sign => onLine[signs.indexOf(sign)]).join('')}}}`
    })
    .replace(arabic, '\\AR{$&}')
    .replace(/[^\p{ASCII}]/gu, command)
