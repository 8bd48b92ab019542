/*
 * Holds the binary form of a figure to fixed expectations: written bytes are compared with literal
 * ones, and bytes read into a fresh document are compared with the document that wrote them. Many
 * tests share one small figure of five objects and then alter the document, the stream or single
 * bytes. The bare import of `registerAll` matters, because creating objects by class name goes
 * through a hook that throws until that module has filled it. Reading does not replace computing,
 * so `positionne` runs before a test looks at the value of a formula or a radius built on it.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { CValeur } from '../../calculation/objects/CValeur'
import { CCercleOR } from '../../objects/geometry/circles'
import { CPointBase } from '../../objects/geometry/points'
import { CLigneBrisee } from '../../objects/geometry/polygons'
import { CSegment } from '../../objects/geometry/segments'
import '../../objects/registerAll'
import fr from '../../texts/base/fr'
import { RgbaColor } from '../base/colors'
import { BinaryInputStream, BinaryOutputStream, nat_gif, nat_jpg, nat_png } from '../base/stream'
import { setBaseTexts, setUiLanguage } from '../base/texts'
import { WindowSize } from '../base/values'
import { CListeObjets } from '../model/CListeObjets'
import { create } from '../model/record'
import { CElementGenerique } from './CElementGenerique'
import { CKorvantixDoc } from './CKorvantixDoc'
import { CPrototype } from './CPrototype'

// Expectations below depend on French: the bytes of an empty figure contain `66 72`, which is
// "fr", and a refused construction answers "Erreur de flux".
beforeAll(() => {
  setUiLanguage('fr')
  setBaseTexts(fr)
})

const hex = (bytes: Uint8Array) => [...bytes].map(b => b.toString(16).padStart(2, '0')).join(' ')
const read = (bytes: Uint8Array) => {
  const doc = new CKorvantixDoc('fig')
  doc.read(new BinaryInputStream(bytes))
  return doc
}

/** Two points, their segment, a value a = 2+3, a circle of radius a around the first point. */
function figure(): CKorvantixDoc {
  // The document's id "fig" is the first part of the ids of its objects, as in "fig#1" for the
  // second point.
  const doc = new CKorvantixDoc('fig')
  const list = doc.listePr
  const a = create(CPointBase, list, { x: 100, y: 50, nom: 'A', motif: 2 })
  const b = create(CPointBase, list, { x: 200, y: 50, nom: 'B1', decX: 3, fixed: true, tag: 't' })
  const value = create(CCalcul, list, { nomCalcul: 'r', chaineCalcul: '2+3' })
  // The circle's radius wraps the same formula object that the calculation holds, so it follows
  // `2+3` and comes out as 5.
  const radius = value.calcul as never
  const r = new CValeur(list, radius)
  // Antecedents go in before what is built on them, because the list recomputes in this order.
  // Tests also rely on the places: points at 0 and 1, segment at 2, calculation at 3, circle at 4.
  for (const object of [
    a,
    b,
    create(CSegment, list, { point1: a, point2: b }),
    value,
    create(CCercleOR, list, { o: a, r, inPixels: true }),
  ])
    list.add(object)
  return doc
}

// After the 16 bytes of the signature comes the format version as a four-byte integer, `00 00 00
// 17` or 23, then the language behind a two-byte length.
test('an empty figure is these bytes', () => {
  const doc = new CKorvantixDoc('fig')
  expect(hex(doc.getBytes())).toBe(
    '4b 6f 72 76 61 6e 74 69 78 46 69 6c 65 31 2e 30 00 00 00 17 00 02 66 72 ff ff ff 01 00 ff 01 ' +
      '00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 01 01 00 00 00 00 ' +
      '00 00 00 00 00 00 00 00 ff ff ff ff ff ff ff ff ff ff ff ff',
  )
  expect(doc.getBase64Code().startsWith('S29ydmFu')).toBe(true)
})

// References are written as places in the list, not as copies: the segment ends in the integers 0
// and 1, its two points, although the second point is not written to this stream. The doubles `40
// 59 …` and `40 49 …` are the first point's coordinates, 100 and 50.
test('a point and a segment are these bytes', () => {
  const { listePr: list } = figure()
  const stream = new BinaryOutputStream()
  stream.writeObject(list.col[0])
  stream.writeObject(list.col[2])
  const header = 'ff ff ff ff 00 00 00 01 00'
  const base = '00 ff ff ff ff 00 00 00 00 3f 80 00 00 00 10'
  expect(hex(stream.ba)).toBe(
    [
      `${header} 0a 43 50 6f 69 6e 74 42 61 73 65`,
      `${base} 00 01 41 01 00 00`,
      '02 00 01 40 59 00 00 00 00 00 00 40 49 00 00 00 00 00 00',
      `${header} 08 43 53 65 67 6d 65 6e 74`,
      `${base} 00 00 01 00 00 00 01 00 00 00 00 00 00 00 01`,
    ].join(' '),
  )
})

test('a figure read back is the one written, and so is a copy', () => {
  const doc = figure()
  const bytes = doc.getBytes()
  const again = read(bytes)
  expect(hex(again.getBytes())).toBe(hex(bytes))
  const [a, b, segment, value, circle] = again.listePr.col as [
    CPointBase,
    CPointBase,
    CSegment,
    CCalcul,
    CCercleOR,
  ]
  again.listePr.positionne(false, again.dimf)
  expect([b.nom, b.decX, b.fixed, b.tag, b.id]).toEqual(['B1', 3, true, 't', 'fig#1'])
  expect([segment.point1, segment.point2]).toEqual([a, b])
  expect([value.chaineCalcul, value.valeur, circle.rayon]).toEqual(['2+3', 5, 5])

  // The copy is made after `positionne`, so equal bytes also show that computing changed nothing
  // that is saved.
  const copy = new CListeObjets()
  again.listePr.setCopy(copy)
  const twin = new CKorvantixDoc('fig')
  Object.assign(twin, { listePr: copy })
  expect(hex(twin.getBytes())).toBe(hex(bytes))
})

test('each option of a figure is saved, whatever the others are', () => {
  const options = {
    language: 'es',
    couleurFond: new RgbaColor(1, 2, 3),
    imageFondVisible: false,
    modeTraceActive: true,
    itemsCochesInterdits: false,
    listeIdMenus: [32010, 32011],
    texteFigure: 'text',
    dimMinFig: new WindowSize(600, 400),
    affichagesFiges: true,
    marquesAnglesFigees: true,
    buttonValueAllowed: false,
    buttonFunctionAllowed: false,
  }
  // One option is changed at a time, but all of them are compared. A value that is written or read
  // in the place of another would show up under the name of the option being tried.
  for (const [name, value] of Object.entries(options)) {
    const doc = Object.assign(figure(), { [name]: value })
    const again = read(doc.getBytes())
    const kept = Object.keys(options) as (keyof typeof options)[]
    expect(
      kept.map(one => again[one]),
      name,
    ).toEqual(kept.map(one => doc[one]))
  }
})

// The stream is composed by hand in the order the reader expects for version 9, so a changed order
// or width of one entry shifts all that follows. The class name has a prefix here that the current
// bytes lack.
test('older figures read with the layouts they were written in', () => {
  const stream = new BinaryOutputStream()
  stream.writeCString('KorvantixFile1.0')
  stream.writeInt(9)
  stream.writeFloat(0.5)
  stream.writeUTF('en')
  for (const byte of [1, 2, 3, 1, 0, nat_gif]) stream.writeByte(byte)
  stream.writeBufferedImage(Buffer.from('47494638396100022c01', 'hex'))
  stream.writeByte(1)
  stream.writeInt(1)
  stream.writeInt(32010)
  stream.writeUTF('old')
  for (let i = 0; i < 5; i++) stream.writeByte(0)
  stream.writeUTF('text')
  for (const size of [600, 400]) stream.writeInt(size)
  for (let i = 0; i < 2; i++) stream.writeByte(0)
  for (const word of [0, 1, 1, -1, 1]) stream.writeInt(word)
  stream.writeUTF('application.CPointBase')
  // Final flag, header, hidden, colour, name, size code 3, no name, offsets, motif, trace, free, place
  for (const byte of [0, 255, 255, 255, 255, 1, 9, 8, 7, 0, 3, 0, 0]) stream.writeByte(byte)
  for (const offset of [1, 2]) stream.writeDouble(offset)
  for (const byte of [4, 1, 1]) stream.writeByte(byte)
  for (const place of [30, 40]) stream.writeDouble(place)
  for (const word of [-1, -1]) stream.writeInt(word)
  const doc = read(stream.ba)
  const [point] = doc.listePr.col as CPointBase[]
  // The least size is read past but not kept: 600 is in the stream and 0 comes out, while the text
  // before it and the objects behind it still arrive intact.
  expect([doc.opacity, doc.texteFigure, doc.dimMinFig.x, doc.listeIdMenus]).toEqual([
    0.5,
    'text',
    0,
    [32010],
  ])
  // These numbers stand in the ten GIF bytes above, low byte first: `00 02` is 0x0200 = 512 and
  // `2c 01` is 0x012c = 300.
  expect([doc.widthImageFond, doc.heightImageFond]).toEqual([512, 300])
  expect([doc.buttonValueAllowed, doc.buttonFunctionAllowed]).toEqual([true, true])
  // Old codes are translated: size code 3 becomes 14, and the byte 1 for a free point becomes
  // `fixed` false.
  expect([point.masque, point.tailleNom, point.decY, point.motif, point.fixed, point.x]).toEqual([
    true,
    14,
    2,
    4,
    false,
    30,
  ])
})

test('a figure that cannot be written says which object is at fault', () => {
  const doc = figure()
  // The limit is on encoded bytes, not characters: 40,000 letters of two bytes each make 80,000,
  // more than the 65,535 that a two-byte length can hold.
  doc.texteFigure = 'é'.repeat(40_000)
  expect(() => doc.getBytes()).toThrow('texteFigure: encodeInt::overflow')
  doc.texteFigure = ''
  ;(doc.listePr.col[1] as CPointBase).x = Number.NaN
  // The text has to be emptied first, or its error would come before this one. The message gives
  // class, name and, in parentheses, the place in the list.
  expect(() => doc.getBytes()).toThrow('CPointBase B1 (1): encodeFloat::NaN')
})

test('a construction is stored with its description; one with a source behind its results is none', () => {
  const doc = figure()
  const proto = new CPrototype(doc.listePr)
  proto.add(new CElementGenerique(proto))
  Object.assign(proto, { nbObjSources: 1, nom: 'Triangle', commentaire: 'By its sides' })
  // Writing happens in the outer call and reading in the function it returns, so that `toThrow`
  // below covers the reading alone.
  const copyOf = () => {
    const stream = new BinaryOutputStream()
    proto.write(stream)
    return () => doc.addPrototype(new BinaryInputStream(stream.ba))
  }
  const { nom, commentaire, ...copy } = copyOf()()
  expect([copy.col.length, nom, commentaire]).toEqual([1, 'Triangle', 'By its sides'])
  // The construction becomes slot, point, slot with one source declared. The slot at place 2 lies
  // behind the single source, which `CPrototype.read` refuses.
  for (const object of [create(CPointBase, proto, {}), new CElementGenerique(proto)])
    proto.add(object)
  expect(copyOf()).toThrow('Erreur de flux')
})

test('damaged figures end in an error, soon and without excess', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const bytes = figure().getBytes()
  expect(() => read(bytes.with(0, 0))).toThrow('Base64Err')
  let seed = 7
  // A fixed seed gives the same 3000 damaged figures in each run, so a failure can be repeated.
  // The product stays below 2^53 and is therefore exact.
  const next = (n: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % n
  }
  const messages = new Set<string>()
  for (let i = 0; i < 3000; i++) {
    const damaged = bytes.slice(0, next(8) === 0 ? next(bytes.length) : bytes.length)
    // One to four bytes are overwritten, from 16 on, so that an uncut figure keeps its signature
    // and the damage reaches the reader behind it. Writes beyond the end of a shortened array are
    // ignored.
    for (let k = next(4); k >= 0; k--) damaged[16 + next(bytes.length - 16)] = next(256)
    try {
      const doc = read(damaged)
      doc.listePr.positionne(false, doc.dimf)
      doc.getBytes()
    } catch (error) {
      messages.add((error as Error).message ?? String(error))
    }
  }
  quiet.mockRestore()
  expect(messages).toContain('Base64Err')
  // Damage may go unnoticed or end in an error, but not in one that tells of a missing object, an
  // exhausted stack or exhausted memory.
  expect([...messages].filter(message => /undefined|stack|memory/i.test(message))).toEqual([])
})

test('a background picture without a size takes its own, a least size has limits', () => {
  const doc = figure()
  const files: [number, string][] = [
    [nat_png, '89504e470d0a1a0a0000000d49484452000002000000012c'],
    [nat_gif, '47494638396100022c01'],
    [nat_jpg, 'ffd8ffe000040000ffc400040000ffc2000808012c0200'],
  ]
  // The JPEG sample makes the search skip two segments: from offset 2 to 8, then to 14, where `c2`
  // is a frame. The `c4` at 9 lies in the same range of markers but holds no size. Height comes
  // before width there: 300 at 19, 512 at 21.
  for (const [natImageFond, hex] of files) {
    Object.assign(doc, { natImageFond, imageFond: Buffer.from(hex, 'hex') })
    const { widthImageFond, heightImageFond } = read(doc.getBytes())
    expect([widthImageFond, heightImageFond]).toEqual([512, 300])
  }
  // Sizes of 600 and 8000 pass unchanged, while the largest signed 32-bit integer is brought down
  // to 20,000.
  for (const [asked, given] of [
    [8000, [8000, 8000]],
    [2 ** 31 - 1, [20_000, 20_000]],
    [600, [600, 600]],
  ] as const) {
    doc.dimMinFig = new WindowSize(asked, asked)
    const { x, y } = read(doc.getBytes()).dimMinFig
    expect([x, y]).toEqual(given)
  }
  // The version stands behind the signature; older ones had no use for that size.
  expect(read(doc.getBytes().with(19, 22)).dimMinFig.x).toBe(0)
})

test('a line that passes its points again opens again, in the smallest figure', () => {
  const doc = new CKorvantixDoc('fig')
  const { listePr: list } = doc
  const [a, b] = [0, 9].map(x => create(CPointBase, list, { x }))
  // The line refers to four points in a list of only three objects, so the number of references
  // must not be limited by the number of objects.
  for (const object of [a, b, create(CLigneBrisee, list, { colPoints: [a, b, a, b] })])
    list.add(object)
  expect((read(doc.getBytes()).listePr.col[2] as CLigneBrisee).colPoints).toHaveLength(4)
})
