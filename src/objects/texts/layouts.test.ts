/*
 * Checks the binary records of figure objects in both directions. A shorthand such as 'i2 b1 k90'
 * is turned into bytes by `layout`; the first test compares these with the end of what an object
 * writes, and the second gives them to `read` on objects set to an earlier version. One list,
 * filled while the module loads, holds the objects that records refer to by index, so the order of
 * the `add` calls is part of the expected strings.
 */
import { beforeAll, expect, test } from 'vitest'
import { CFonc } from '../../calculation/objects/CCalcul'
import { CValeur, CValeurAngle } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CSuiteRecComplexe } from '../../calculation/objects/sequences'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CMarqueAngleGeometrique, CMarqueAngleOriente } from '../display/angleMarks'
import { CObjetDuplique } from '../display/CObjetDuplique'
import { CLieuDiscretParVariable } from '../display/discreteLoci'
import { CArcDeCercleImage } from '../display/images'
import { CLieuDePoints } from '../display/loci'
import { CSurfaceLieuDeuxPoints } from '../display/locusSurfaces'
import { CGrapheSuiteRecComplexe } from '../display/sequenceGraphs'
import { CDemiPlan } from '../display/surfaces'
import { CSimilitude, CSymetrieAxiale, CTranslationParCoord } from '../display/transformations'
import { CArcDeCercle } from '../geometry/arcs'
import { CRepere } from '../geometry/frame'
import { CDroiteAB } from '../geometry/lines'
import { CPointLieDroite } from '../geometry/linkedPoints'
import { CPointBase } from '../geometry/points'
import '../registerAll'
import { CAffLiePt } from './CAffLiePt'
import { CCommentaire } from './CCommentaire'
import { CEditeurFormule } from './CEditeurFormule'
import { CImage } from './CImage'
import { CValeurAffichee } from './CValeurAffichee'

beforeAll(() => setBaseTexts(fr))

/** A record written out: i int, b byte, d double, s text, and k a constant formula. */
function layout(text: string): string {
  const out = new BinaryOutputStream()
  // A `k` token is written by CValeur itself, so the rows pin down where a constant stands in a
  // record, not which bytes it consists of.
  const constants = new CListeObjets()
  // The first character picks the type and the rest is the value: a lone `s` is an empty text, and
  // no text here can hold a space.
  for (const token of text.split(' ')) {
    const rest = token.slice(1)
    if (token[0] === 'i') out.writeInt(Number(rest))
    else if (token[0] === 'b') out.writeByte(Number(rest))
    else if (token[0] === 'd') out.writeDouble(Number(rest))
    else if (token[0] === 's') out.writeUTF(rest)
    else new CValeur(constants, Number(rest)).write(out, constants)
  }
  return out.ba.join(' ')
}

const list = new CListeObjets()
/**
 * Adding is what gives an object its index in the list. The objects that the rows make with
 * `create` alone are written, but nothing refers to them.
 */
function add<T extends COb>(type: ClassOf<T>, definition: Parameters<typeof create<T>>[2]): T {
  const object = create(type, list, definition)
  list.add(object as never)
  return object
}

// 0 to 2 points, 3 line, 4 arc, 5 linked point, 6 variable, 7 frame, 8 function, 9 sequence, 10 mirror
const [a, b, c] = [0, 1, 2].map(x => add(CPointBase, { x, y: x * x }))
const line = add(CDroiteAB, { a, b })
const arc = add(CArcDeCercle, { o: a, a: b, pointFinArc: c })
const linked = add(CPointLieDroite, { droiteLiee: line })
const variable = add(CVariableBornee, { nomCalcul: 'n' })
/**
 * The points (0,0), (1,1) and (2,4) are not on one line, so they can span a frame and an arc.
 */
const frame = add(CRepere, { o: a, i: b, j: c })
const f = add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' })
const sequence = add(CSuiteRecComplexe, { nomCalcul: 'u', fonctionAssociee: f })
const axis = add(CSymetrieAxiale, { axe: line })
/**
 * Has index 11, which the row of CSurfaceLieuDeuxPoints names as `i11`; it is also a row of its
 * own.
 */
const locus = add(CLieuDePoints, { pointATracer: linked, pointLieGenerateur: linked })

const value = (x: number) => new CValeur(list, x)
const place = { xNom: 7, yNom: 9 }

/**
 * An index of -1 stands where there is no object. The comment has no point, so `i-1` is followed
 * by its place `d7 d9`; the displayed value is bound to point 2 and has `i2` without a place.
 * There `effacementFond` also turns a `b0` into `b1` with three colour bytes `b255` behind it.
 */
const rows: [COb, string][] = [
  [
    create(CSimilitude, list, { centre: b, angle: new CValeurAngle(list, 90), rapport: value(2) }),
    'b0 i-1 i1 k90 k2',
  ],
  [create(CTranslationParCoord, list, { rep: frame, x: value(3), y: value(4) }), 'b0 i-1 i7 k3 k4'],
  [create(CArcDeCercleImage, list, { antecedent: arc, transformation: axis }), 'b0 b1 i10 i4'],
  [
    create(CMarqueAngleOriente, list, { a, o: b, b: c, styleMarque: 64, rayon: 20, fixed: true }),
    'b0 b1 i64 d20 b1 i0 i1 i2 b0',
  ],
  [locus, 'b0 b1 i5 i100 b0 b1 i5 i1 i5'],
  [
    create(CLieuDiscretParVariable, list, {
      pointATracer: c,
      variableGeneratrice: variable,
      nombreDePoints: 8,
      motif: 3,
    }),
    'i2 i8 b3 i6 i0',
  ],
  [create(CDemiPlan, list, { bord: line, pointDemiPlan: c, styleRemplissage: 2 }), 's i2 i3 i2'],
  [create(CSurfaceLieuDeuxPoints, list, { bord: locus, point1: b, point2: a }), 's i5 i11 i1 i0'],
  [
    create(CGrapheSuiteRecComplexe, list, {
      suiteAssociee: sequence,
      repereAssocie: frame,
      pointsRelies: true,
      motif: 2,
    }),
    'b0 b1 i9 i7 b1 b2',
  ],
  [create(CObjetDuplique, list, { elementDuplique: arc }), 's i4'],
  [
    create(CCommentaire, list, { ...place, chaineCommentaire: 'é', align: 2, tag: 't' }),
    'b1 st i-1 b16 d7 d9 b0 b0 i0 i0 k0 b0 sé i2',
  ],
  [
    create(CValeurAffichee, list, {
      pointLie: c,
      effacementFond: true,
      alignementVertical: CAffLiePt.alignVerLow,
      enTete: 'n=',
      postChaine: 'cm',
      nombreDecimales: 5,
      valeurAssociee: variable as never,
    }),
    'b1 s i2 b16 b0 b1 b255 b255 b255 i0 i2 k0 b0 sn= scm b5 i6',
  ],
  [
    create(CEditeurFormule, list, { ...place, calculAssocie: f, variables1Car: true, nbcol: 9 }),
    'd7 d9 b0 b0 i2 i0 k0 b0 i8 s i9 b1 b0 s b1 b0',
  ],
  [
    create(CImage, list, {
      ...place,
      natImage: 2,
      width: 5,
      height: 6,
      image: Uint8Array.of(1, 2),
    }),
    'i0 i0 k0 b0 b2 i5 i6 i2 b1 b2 k0',
  ],
]

test('display objects and texts are stored in these bytes', () => {
  for (const [object, expected] of rows) {
    const out = new BinaryOutputStream()
    object.write(out, list)
    // As many characters are taken from the end of the written bytes as the expected text has;
    // what stands before them is not compared. The class name on both sides tells which row
    // failed.
    const end = layout(expected)
    expect(`${object.className} ${out.ba.join(' ').slice(-end.length)}`).toBe(
      `${object.className} ${end}`,
    )
  }
})

test('records of older classes lack what came later', () => {
  const graphic = 'b0 i-1 b0 b0 b0 b0'
  // The version is set before `read`, which has to know from it which fields the record lacks.
  const old = <T extends COb>(type: ClassOf<T>, nVersion: number, record: string): T => {
    const object = new type(list)
    object.nVersion = nVersion
    const bytes = Uint8Array.from(layout(record).split(' '), Number)
    object.read(new BinaryInputStream(bytes), list)
    return object
  }
  // The list is shared by the whole module, so its format version is put back even if an
  // expectation fails.
  const format = list.numeroVersion
  list.numeroVersion = 19
  try {
    // Next to the row of the oriented mark, the int for the style is missing before the radius: 12
    // is read, while style 0 and opacity 0.2 are filled in.
    const mark = old(CMarqueAngleGeometrique, 1, `${graphic} s b0 b1 d12 i0 i1 i2`)
    expect([mark.styleMarque, mark.rayon, mark.couleur.opacity]).toEqual([0, 12, 0.2])
    const text = `${graphic} b1 s i-1 b16 d7 d9 b0 b0 i2 i0 k0`
    // Nothing follows the text here, so the alignment of the lines is not in the record; the 2
    // expected for it equals the horizontal alignment `i2` in the shared part. Doubled dollar
    // signs are read as single ones.
    const comment = old(CCommentaire, 2, `${text} s$$x$$`)
    expect([comment.align, comment.chaineCommentaire]).toEqual([2, '$x$'])
    // The record ends with the 9 columns, and the two flags get the values false and true.
    const field = old(CEditeurFormule, 1, `${text} i8 s i9`)
    expect([field.nbcol, field.variables1Car, field.affLaTeXPremierAffichage]).toEqual([
      ...[9, false, true],
    ])
    // Once also texts at a point had a place of their own.
    list.numeroVersion = 10
    // `d7 d9` follow although `i0` names a point. They must be read past, or the bytes after them
    // would be taken for the wrong fields and the text would not come out as 'x'.
    const attached = old(CCommentaire, 2, `${graphic} b0 b2 s d1 d2 i0 b2 d7 d9 b0 b0 i2 i0 sx`)
    expect([attached.pointLie, attached.decY, attached.chaineCommentaire]).toEqual([a, 2, 'x'])
  } finally {
    list.numeroVersion = format
  }
})
