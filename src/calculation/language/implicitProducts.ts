/*
 * Goes through a formula once from left to right, copies it and puts a * where one operand
 * directly follows another. Apart from pi, a word is first tried as a call with its parenthesis,
 * then as the name of a measure of the figure, and last as a single letter. What was written last
 * decides whether the next piece needs a sign, so each branch has to keep it up to date.
 */
import { CalcNatures, NatureMask } from '../../kernel/base/kinds'
import { TextTools } from '../../kernel/base/symbols'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { builtInNamed, functionNamed, isLetter, wordAt } from './names'
import { longestFormula } from './parser'

const { prime, chiffre, chiffreOuCarre } = TextTools
const { NTteFoncRouC, NTteSuiteRec, NTteMatrice, NMesureLongueur, NMesureAngleNonOriente } =
  CalcNatures

/** What is followed by parentheses without being multiplied by them. */
const called = NatureMask.or(NTteFoncRouC, NTteSuiteRec, NTteMatrice)
const measured = NatureMask.or(NMesureLongueur, NMesureAngleNonOriente)

const lettreOuPrime = (c: string) => isLetter(c) || prime(c)

function measureAt(text: string, from: number, list: CListeObjets): number {
  let longest = 0
  for (const object of list.col)
    if (object.estDeNatureCalcul(measured))
      longest = Math.max(longest, object.longueurNomDans(text, from))
  return longest
}

/**
 * Writes out the products that mathematics leaves unwritten: 2x(x+1) becomes 2*x*(x+1). For
 * formulas whose variables have one letter, since xy becomes x*y.
 */
export function addImplicitMult(list: CListeObjets, text: string): string {
  if (text.length > longestFormula) return text
  let result = ''
  // The places within one word share its end.
  let word = { end: 0, called: false }
  // Begins as if a parenthesis had just been opened, so that the first piece gets no sign.
  let previous = '('
  const afterOperand = () =>
    chiffre(previous) ||
    previous === '.' ||
    previous === ')' ||
    previous === '²' ||
    lettreOuPrime(previous)
  const append = (piece: string, next: string) => {
    result += (afterOperand() ? '*' : '') + piece
    previous = next
  }
  for (let at = 0; at < text.length; ) {
    const c = text[at]
    // Digits and signs are copied as they stand, so a digit after a parenthesis gets no sign:
    // (a-b)2 stays (a-b)2.
    if (chiffre(c) || '.)+-*/^²=\'"'.includes(c)) {
      result += c
      previous = c
      at++
    } else if (text.startsWith('pi', at)) {
      append('pi', ')')
      at += 2
    } else {
      if (at >= word.end) word = wordAt(text, at)
      // The rest of the word is tried anew at each letter: in xsin(x) no function is called xsin,
      // so x is copied alone; then sin( is found and gives x*sin(x).
      const name = word.called ? text.slice(at, word.end) : null
      const call =
        name &&
        (builtInNamed(name, false, list) ??
          builtInNamed(name, true, list) ??
          functionNamed(name, list, called))
      const measure = call === null ? measureAt(text, at, list) : 0
      if (call !== null) {
        append(text.slice(at, at + call.length + 1), '(')
        at += call.length + 1
      } else if (measure > 0) {
        append(text.slice(at, at + measure), '(')
        at += measure
      } else {
        const joins = isLetter(c)
          ? lettreOuPrime(previous) || chiffreOuCarre(previous) || previous === ')'
          : c === '(' && afterOperand()
        result += (joins ? '*' : '') + c
        previous = c
        at++
      }
    }
  }
  return result
}
