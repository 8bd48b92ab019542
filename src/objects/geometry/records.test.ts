/*
 * Checks that records written in older formats are still read, with the right values for the
 * fields they lack. Each record is spelled as a short text, turned into bytes, then read by a new
 * object while the shared list pretends to have the older format number. References in the records
 * are positions in that list, so the order in which objects are added to it matters.
 */
import { beforeAll, expect, test } from 'vitest'
import { CValeur } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { FillStyles } from '../../kernel/base/styles'
import { setBaseTexts } from '../../kernel/base/texts'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CMarqueAngleGeometrique } from '../display/angleMarks'
import { CSurfaceDisque, CSurfacePolygone } from '../display/surfaces'
import { CCercleOA, CCercleOR } from './circles'
import { CRepere } from './frame'
import { CDroiteAB } from './lines'
import { CLieuObjetParVariable } from './objectLoci'
import { CPointBase } from './points'
import '../registerAll'

beforeAll(() => setBaseTexts(fr))

/** Bytes of a record: i int, b byte, f float, d double, s text, k a value. */
function layout(text: string): number[] {
  // Tokens are separated by one space and written in turn: `i-1` is the integer -1, `d0.3` the
  // double 0.3, and an `s` alone a text without characters.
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

const doc = new CKorvantixDoc('')
const list = doc.listePr
// The points (0,0), (1,1) and (2,4) take positions 0 to 2, and the circle added below takes
// position 3.
for (const x of [0, 1, 2]) list.add(create(CPointBase, list, { x, y: x * x }))
const [o, a] = list.col as CPointBase[]
list.add(create(CCercleOA, list, { o, a }))

const curved = 'b0 i-1 b0 b0 b0 b0 f1 s b0 b1'

test('records of older figures lack what came later', () => {
  const old = <T extends COb>(type: ClassOf<T>, format: number, record: string): T => {
    const object = new type(list)
    object.nVersion = 1
    const present = list.numeroVersion
    // The format belongs to the list, not to the object, so it is changed for the reading and put
    // back even when that fails. Otherwise the next records would be read in the wrong format.
    list.numeroVersion = format
    try {
      const stream = new BinaryInputStream(Uint8Array.from(layout(record)))
      object.read(stream, list)
      // Bytes left over would mean that a field was skipped, even if the values happened to look
      // right.
      expect(stream.remaining()).toBe(0)
    } finally {
      list.numeroVersion = present
    }
    return object
  }
  const circleOfTen = old(CCercleOR, 23, `${curved} i1 k10`)
  expect(circleOfTen.inPixels).toBe(false)
  // Neither of the two values at the end is 1, so the unit expected below does not come from the
  // record.
  const frame = old(CRepere, 23, `${curved} i0 i1 i2 b0 b1 b0 k3 k4`)
  expect([frame.quadrillageHorizontal, frame.uniteX.rendValeur()]).toEqual([true, 1])

  // Names and offsets for all, codes for their sizes, one byte for the style, the place of a name that is
  // not there
  const first = 'b0 i-1 b0 b0 b0 b0 b0 b7 s d0 d0'
  const dashed = old(CDroiteAB, 7, `${first} b6 d0.3 i0 i1`)
  expect([dashed.style.style, dashed.style.strokeWidth, dashed.abscisseNom]).toEqual([1, 2, 0.3])
  // After the common part come the motif 3, then 1 for a point that is not fixed, then x = 8 and y
  // = 9. The trace mark exists since format 8; read here, it would take the byte meant for
  // `fixed`.
  const moving = old(CPointBase, 7, `${first} b3 b1 d8 d9`)
  expect([moving.fixed, moving.marquePourTrace, moving.y]).toEqual([false, false, 9])
  expect(moving.tailleNom).toBe(21)
  const disc = old(CSurfaceDisque, 7, `${first} i0 i3`)
  expect([disc.bord, disc.styleRemplissage, disc.couleur.opacity]).toEqual([list.col[3], 0, 1])
  // What is filled had the opacity of the figure, hatchings none, and copies that of what they show.
  const plain = 'b0 i-1 b0 b0 b0 b0 s'
  // Has to be set before the records below are read, since their opacity is taken from it during
  // the reading.
  doc.opacity = 0.3
  const [filled, hatched] = [FillStyles.transp, FillStyles.haut45].map(style =>
    old(CSurfacePolygone, 19, `${plain} i${style} i0`),
  )
  const mark = old(CMarqueAngleGeometrique, 19, `${plain} b0 b1 d12 i0 i1 i2`)
  // The surface takes position 4 and the variable position 5, as the `i4` and `i5` of the next
  // record expect. The hatched surface and the mark stay out of the list.
  list.add(filled)
  list.add(new CVariableBornee(list))
  const copies = old(CLieuObjetParVariable, 19, `${plain} i4 k5 i5`)
  const opacities = [filled, hatched, mark, copies].map(({ couleur }) => couleur.opacity)
  expect(opacities).toEqual([0.3, 1, 0.3, 0.3])
})
