import { beforeAll, expect, test } from 'vitest'
import { CValeur } from '../../calculation/objects/CValeur'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CCercleOR } from './circles'
import { CRepere } from './frame'
import { CDroiteAB } from './lines'
import { CPointBase } from './points'
import '../registerAll'

beforeAll(() => setBaseTexts(fr))

/** Bytes of a record: i int, b byte, f float, d double, s text, k a value. */
function layout(text: string): number[] {
  const out = new BinaryOutputStream()
  const constants = new CListeObjets()
  for (const token of text.split(' ')) {
    const rest = token.slice(1)
    if (token[0] === 'i') out.writeInt(Number(rest))
    else if (token[0] === 'b') out.writeByte(Number(rest))
    else if (token[0] === 'f') out.writeFloat(Number(rest))
    else if (token[0] === 'd') out.writeDouble(Number(rest))
    else if (token[0] === 's') out.writeUTF(rest)
    else new CValeur(constants, Number(rest)).write(out, constants)
  }
  return [...out.ba]
}

const list = new CListeObjets()
for (const x of [0, 1, 2]) list.add(create(CPointBase, list, { x, y: x * x }))

const curved = 'b0 i-1 b0 b0 b0 b0 f1 s b0 b1'

test('records of older figures lack what came later', () => {
  const old = <T extends COb>(type: ClassOf<T>, format: number, record: string): T => {
    const object = new type(list)
    object.nVersion = 1
    const present = list.numeroVersion
    list.numeroVersion = format
    try {
      const stream = new BinaryInputStream(Uint8Array.from(layout(record)))
      object.read(stream, list)
      expect(stream.remaining()).toBe(0)
    } finally {
      list.numeroVersion = present
    }
    return object
  }
  const circleOfTen = old(CCercleOR, 23, `${curved} i1 k10`)
  expect(circleOfTen.inPixels).toBe(false)
  const frame = old(CRepere, 23, `${curved} i0 i1 i2 b0 b1 b0 k3 k4`)
  expect([frame.quadrillageHorizontal, frame.uniteX.rendValeur()]).toEqual([true, 1])

  // Names and offsets for all, one byte for the style, the place of a name that is not there
  const first = 'b0 i-1 b0 b0 b0 b0 b0 b2 s d0 d0'
  const dashed = old(CDroiteAB, 7, `${first} b6 d0.3 i0 i1`)
  expect([dashed.style.style, dashed.style.strokeWidth, dashed.abscisseNom]).toEqual([1, 2, 0.3])
  const moving = old(CPointBase, 7, `${first} b3 b1 d8 d9`)
  expect([moving.fixed, moving.marquePourTrace, moving.y]).toEqual([false, false, 9])
})
