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

test('texts become LaTeX whole, not up to the first of each sign', () => {
  const { remplaceUnicodeParLatex, traiteCodesDiese } = TextTools
  expect(remplaceUnicodeParLatex('α ≤ α')).toBe('$\\alpha $ $\\le $ $\\alpha $')
  expect(remplaceUnicodeParLatex('$α∼β$')).toBe('$\\alpha \\sim \\beta $')
  expect(traiteCodesDiese('#Ga#N x#H(2) #Ib#N #Uc#N d')).toBe(
    '\\textbf{a} x\\textsuperscript{2} \\textit{b} c d',
  )
  expect(traiteCodesDiese('n##Ga #G3##5#N##')).toBe('n\\#Ga \\textbf{3\\#5}\\#')
  expect(escapePercentForLatex('%1% 2\\% a\\\\%')).toBe('\\%1\\% 2\\% a\\\\\\%')
})
