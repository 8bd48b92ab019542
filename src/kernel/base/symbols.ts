/** Characters and their LaTeX commands, in the order in which the palettes show them. */
function table(symbols: string, commands: string): { symbols: string[]; latex: string[] } {
  return {
    symbols: [...symbols],
    latex: commands.split(' ').map(command => `\\${command} `),
  }
}

const greek = table(
  'αβγδεζηθκλμνξπρστφχψωΓΔΞΠΣΦΧΨΩ',
  'alpha beta gamma delta varepsilon zeta eta theta kappa lambda mu nu xi pi rho sigma tau ' +
    'varphi chi psi omega Gamma Delta Xi Pi Sigma Phi Chi Psi Omega',
)

const math = table(
  '≤≥×∀∃∅∇∉∊∍∏∑∞∧∨∩∪∫∼≅≈∼≃≠≡⊂⊄⊃ℓ⊥⊕⊗≺≻∂∁',
  'le ge times forall exists emptyset nabla notin in ni prod sum infty wedge vee cap cup int sim ' +
    'cong approx sim simeq ne equiv subset not\\subset supset ell perp oplus otimes prec succ ' +
    'partial complement',
)

const arrows = table(
  '↑←→↓↔↕⇔⇒⇐⇎↦⇏⇍↩↪↺↻',
  'uparrow leftarrow rightarrow downarrow leftrightarrow updownarrow Leftrightarrow Rightarrow ' +
    'Leftarrow nLeftrightarrow mapsto nRightarrow nLeftarrow hookleftarrow hookrightarrow ' +
    'circlearrowleft circlearrowright',
)

/** Letters of names; the other Greek ones look too much like Latin letters. */
const letter = /^[a-zA-Zα-θλμξπ-τφ-ωΓΔΠΣΤΦ-Ω]/
const lettre = (c: string) => letter.test(c)
const prime = (c: string) => c[0] === "'" || c[0] === '"'
const chiffre = (c: string) => /^[0-9]/.test(c)

/** One letter, then at most one prime, then digits. */
const pointName = /^[a-zA-Zα-θλμξπ-τφ-ωΓΔΠΣΤΦ-Ω]['"]?[0-9]*$/
const validationNomPoint = (name: string) => name === '' || pointName.test(name)

export const TextTools = {
  // Style flags of the text markup
  Normal: 0,
  Gras: 1,
  Italique: 2,
  Underline: 4,

  grec: greek.symbols,
  grecLatex: greek.latex,
  math: math.symbols,
  mathLatex: math.latex,
  arrows: arrows.symbols,
  arrowsLatex: arrows.latex,

  lettre,
  prime,
  chiffre,
  chiffreOuCarre: (c: string) => c[0] === '²' || chiffre(c),
  chiffreOuPointDecimal: (c: string) => c[0] === '.' || chiffre(c),
  lettreOuPrime: (c: string) => lettre(c) || prime(c),

  /** Whether a name is that of a Greek letter, such as alpha. */
  estNomGrec: (name: string) => greek.latex.includes(`\\${name} `),
  estCaractereGrec: (c: string) => greek.symbols.includes(c),
  convertitLatex: (c: string) => greek.latex[greek.symbols.indexOf(c)] ?? '',

  /** Pixels of a font size code, as figures before version 15 stored them. */
  taille: (code: number) => [9, 10, 12, 14, 17][code] ?? 2 * code + 9,

  premiersCaracteresNonChiffres: (text: string) => text.replace(/[0-9].*$/s, ''),
  premiersCaracteresNonChiffresNonPrime: (text: string) => text.replace(/[0-9'"].*$/s, ''),
  estDecimalCorrect: (text: string) => /^[0-9]*\.?[0-9]*$/.test(text),

  /** CSS of style flags. */
  styleEcriture(flags: number): string {
    return (
      (flags & 1 ? 'font-weight:bold;' : '') +
      (flags & 2 ? 'font-style:italic;' : '') +
      (flags & 4 ? 'text-decoration:underline' : '')
    )
  },

  validationNomPoint,
  /** A line may have its name in parentheses. */
  validationNomDroite: (name: string) => validationNomPoint(/^\((.*)\)$/s.exec(name)?.[1] ?? name),

  /** A text with its symbols as LaTeX, each between dollars unless the whole is LaTeX. */
  remplaceUnicodeParLatex(text: string): string {
    const delimiter = text.startsWith('$') ? '' : '$'
    let result = text
    for (const { symbols, latex } of [greek, math, arrows]) {
      symbols.forEach((symbol, i) => {
        result = result.replaceAll(symbol, () => delimiter + latex[i] + delimiter)
      })
    }
    return result
  },

  /** The markup of texts as LaTeX commands; the codes that need none go. */
  traiteCodesDiese(text: string): string {
    return (
      text
        // First, so that neither half of the sign itself is taken for the beginning of a code.
        .replace(/##|#([HL])\(([^)]*)\)?/g, (code, level?: string, small?: string) =>
          code === '##' ? '\\#' : `\\text${level === 'H' ? 'super' : 'sub'}script{${small}}`,
        )
        .replace(/(?<!\\)#G((?:\\#|[^#])*)/g, '\\textbf{$1}')
        .replace(/(?<!\\)#I((?:\\#|[^#])*)/g, '\\textit{$1}')
        .replace(/(?<!\\)#[NU]?/g, '')
    )
  },
} as const

/** A text whose percent signs LaTeX shows, where it would drop the rest of the line. */
export function escapePercentForLatex(text: string): string {
  // An even number of backslashes before the sign are line breaks, which do not escape it.
  return text.replace(/(?<!\\)((?:\\\\)*)%/g, '$1\\%')
}
