import { expect, test } from 'vitest'
import { escapePercentForLatex, TextTools } from './symbols'

test('names of points and lines', () => {
  const { validationNomPoint, validationNomDroite } = TextTools
  const right = ['', 'A', "A'", 'A12', "A'12", 'Ω"1']
  const wrong = ['AB', "A''", "A1'", '1A', 'κ', 'é', '_', 'A ']
  expect(right.filter(validationNomPoint)).toEqual(right)
  expect(wrong.filter(validationNomPoint)).toEqual([])
  expect(['(d1)', "d'", '(d', '(d)1'].filter(validationNomDroite)).toEqual(['(d1)', "d'"])
})

test('Greek letters stand in the order of the alphabet, with their commands', () => {
  const small = TextTools.grec.slice(0, 21)
  expect([...small].sort()).toEqual(small)
  const commands = ['\\alpha ', '\\eta ', '\\mu ', '\\omega ', '\\Omega ']
  expect([...'αημωΩ'].map(TextTools.convertitLatex)).toEqual(commands)
})

test('styles and old sizes of texts', () => {
  expect([1, 2, 4, 7].map(TextTools.styleEcriture)).toEqual([
    'font-weight:bold;',
    'font-style:italic;',
    'text-decoration:underline',
    'font-weight:bold;font-style:italic;text-decoration:underline',
  ])
  expect([0, 1, 2, 3, 4, 5].map(TextTools.taille)).toEqual([9, 10, 12, 14, 17, 19])
})

test('texts become LaTeX whole, not up to the first of each sign', () => {
  const { remplaceUnicodeParLatex, traiteCodesDiese } = TextTools
  expect(remplaceUnicodeParLatex('α ≤ α')).toBe('$\\alpha $ $\\le $ $\\alpha $')
  expect(remplaceUnicodeParLatex('$α∼β$')).toBe('$\\alpha \\sim \\beta $')
  expect(traiteCodesDiese('#Ga#N x#H(2) #Ib#N u#L(1) #Uc#N d')).toBe(
    '\\textbf{a} x\\textsuperscript{2} \\textit{b} u\\textsubscript{1} c d',
  )
  expect(traiteCodesDiese('n##Ga #G3##5#N##')).toBe('n\\#Ga \\textbf{3\\#5}\\#')
  expect(escapePercentForLatex('%1% 2\\% a\\\\%')).toBe('\\%1\\% 2\\% a\\\\\\%')
})
