import { TextTools } from '../../kernel/base/symbols'
import { literal, ofTexts } from './formulas'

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
  ♣clubsuit ✔checkmark ⌀varnothing ∬iint ∮oint ℵaleph ℏhbar ¬neg •bullet
  ‣blacktriangleright ►blacktriangleright ☐square ☑rlap{$\\square$}\\checkmark ☒boxtimes ✅checkmark ❌times
  ☺ddot\\smile ☹ddot\\frown ↖nwarrow ↙swarrow ⇑Uparrow ⇓Downarrow ⇌rightleftharpoons ⇄rightleftarrows
  ⋂bigcap ⋃bigcup ⋆star ∗ast ⊈nsubseteq ⊉nsupseteq ⊖ominus ⊘oslash ∢sphericalangle ∟llcorner
  ⌒frown ≜triangleq ∶colon ∛sqrt[3]{}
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

const raised = /[¹²³ʰ-ʸᴬ-ᵡᶛ-ᶿ⁰-ⁿ]+|[ᵢ-ᵪ₀-ₜⱼ]+/g

/** Signs above or below the line; one letter stands for a number there, several are a word. */
function onLine(signs: string): string {
  const written = signs
    .normalize('NFKD')
    .replaceAll('−', '-')
    .replace(/\p{L}{2,}/gu, '\\text{$&}')
  return `\\ensuremath{${/[ᵢ-ᵪ₀-ₜⱼ]/.test(signs) ? '_' : '^'}{${written}}}`
}

/** Words in Arabic, which have a command and a package of their own. */
const arabic = /[\u0600-\u06ff]+(?: +[\u0600-\u06ff]+)*/g

/** Greek capitals without a command look like these. */
const alike = new Map([...'ΑΒΕΖΗΙΚΜΝΟΡΤΥο'].map((sign, i) => [sign, 'ABEZHIKMNOPTYo'[i]]))

const ofLatex = new RegExp(`^[\\xa0\\u200c${ofTexts}]$`)

function command(sign: string): string {
  const known = written.get(sign)
  if (known !== undefined) return `\\ensuremath{${known}}`
  if (ofLatex.test(sign)) return sign
  // What cannot be seen, such as the choice between a sign and its picture.
  if (/\p{DI}/u.test(sign)) return '{}'
  const parts = alike.get(sign) ?? sign.normalize('NFKD')
  if (/[①-⑨]/.test(sign)) return `\\text{\\textcircled{${parts}}}`
  if (/^[\x20-\x7e\u2044]+$/.test(parts)) return `\\text{${literal(parts)}}`
  // Dingbats have a font of their own, which lacks those that pages always show as pictures.
  if (/[✁-❞❡-➾]/.test(sign) && !/[\p{P}\p{Emoji_Presentation}]/u.test(sign)) {
    const number = sign.charCodeAt(0) - (sign < '❡' ? 0x26e0 : 0x26c0)
    return `\\text{\\usefont{U}{pzd}{m}{n}\\char${number}}`
  }
  // What other alphabets have is for the user's own packages.
  return /[\p{S}\u2000-\u2bff]/u.test(sign) ? '\\ensuremath{\\square }' : sign
}

/** LaTeX stops at signs that it does not know: each becomes a command, which texts and formulas have. */
export const knownSigns = (latex: string): string =>
  latex
    .normalize('NFC')
    .replace(raised, onLine)
    .replace(arabic, '\\AR{$&}')
    .replace(/[^\p{ASCII}]/gu, command)
