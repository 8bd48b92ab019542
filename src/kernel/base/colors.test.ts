/*
 * Checks colour parsing, the limits on components, and line styles in both stream forms. The style
 * test writes one current style and then old codes into a single stream, so its reads must follow
 * the order of the writes.
 */
import { expect, test, vi } from 'vitest'
import { CListeObjets } from '../model/CListeObjets'
import { colorFromString, RgbaColor, StrokeStyle } from './colors'
import { BinaryInputStream, BinaryOutputStream } from './stream'

test('colours from names and CSS texts', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const rows: [string, string][] = [
    ['Red', 'rgba(255,0,0,0.5)'],
    ['transparent', 'rgba(255,255,255,0)'],
    ['#FF000080', 'rgba(255,0,0,0.5)'],
    ['#0f8', 'rgba(0,255,136,0.5)'],
    ['rgb( 10 ,20,300 )', 'rgba(10,20,0,0.5)'],
    [new RgbaColor(1, 2, 3, 0.25).rgb(), 'rgba(1,2,3,0.25)'],
  ]
  // The 0.5 shows where a text has no opacity of its own. The last two digits of #FF000080 are
  // passed over, and 300 is out of range and becomes 0.
  for (const [text, css] of rows) expect(colorFromString(text, 0.5).rgb()).toBe(css)
  expect(new RgbaColor(1, 2, 255).hex()).toBe('#0102ff')
  expect(warn).not.toHaveBeenCalled()
  // This is the shared black itself, as silver is not among the known names.
  expect(colorFromString('silver')).toBe(RgbaColor.black)
  expect(warn).toHaveBeenCalledWith('Couleur "silver" inconnue => black')
  warn.mockRestore()
})

test('components that are none become 0, such an opacity 1', () => {
  expect(new RgbaColor(255, 128.5, -1, 2).rgb()).toBe('rgba(255,0,0,1)')
  // JSON.parse returns any, which lets a string through where the types ask for a number.
  const typed = JSON.parse('"0.5"')
  expect(new RgbaColor(typed, 0, 256, typed).rgb()).toBe('rgba(0,0,0,1)')
})

test('line styles of all versions', () => {
  const list = new CListeObjets()
  const style = new StrokeStyle(list, StrokeStyle.styleTraitTraitLongTrait, 0)
  expect([style.stroke, style.getStrokeByCoef(1.5)]).toEqual(['10 3 5 3', '15 4.5 7.5 4.5'])
  const old: [code: number, dash: string, width: number][] = [
    [0, '', 1],
    [1, '3 3', 1],
    [2, '', 2],
    [3, '10 10', 1],
    [4, '10 3 3 3 3 3', 1],
    [5, '', 3],
    [6, '3 3', 2],
    [9, '', 1],
  ]
  const stream = new BinaryOutputStream()
  style.write(stream)
  // Each code goes in twice, as byte and then as int, matching the inner loop below.
  for (const [code] of old) {
    stream.writeByte(code)
    stream.writeInt(code)
  }
  const input = new BinaryInputStream(stream.ba)
  const read = new StrokeStyle(list)
  read.read(input, list)
  // The width 0 written above comes back as 1.
  expect([read.stroke, read.strokeWidth]).toEqual(['10 3 5 3', 1])
  // Code 9 has no entry and reads like code 0.
  for (const [, ...expected] of old)
    for (const asByte of [true, false]) {
      read.readOld(input, list, asByte)
      expect([read.stroke, read.strokeWidth]).toEqual(expected)
    }
})
