import { beforeAll, expect, test } from 'vitest'
import { CValeur } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CConstante } from '../../calculation/tree/leaves'
import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CLieuParVariable } from '../display/loci'
import { CArcDeCercle, CArcDeCercleDirect } from './arcs'
import { CCercleOA, CCercleOAB, CCercleOR } from './circles'
import { CArcClone, CDemiDroiteClone, CPointClone, CSegmentClone } from './clones'
import {
  CBissectrice,
  CDroiteDirectionFixe,
  CDroiteOm,
  CDroiteParallele,
  CDroiteParEq,
} from './derivedLines'
import {
  CBarycentre,
  CNoeudPondere,
  CPointDansRepere,
  CPointParMultVect,
  CPointProjete,
} from './derivedPoints'
import { CRepere } from './frame'
import {
  CAutrePointIntersectionDroiteCercle,
  CIntDroiteCercle,
  CPointLieBipoint,
} from './intersections'
import { CDemiDroiteOA, CDroiteAB } from './lines'
import { CPointLieCercle } from './linkedPoints'
import { CLieuObjetParPtLie } from './objectLoci'
import { CPointBase } from './points'
import { CPointLieLieuParVar } from './pointsOnLoci'
import { CPolygone } from './polygons'
import { CPointBaseEnt, CPointInterieurCercle, CPointInterieurPolygone } from './regionPoints'
import { CMarqueSegment } from './segmentMark'
import { CSegment, CVecteur } from './segments'
import '../registerAll'

beforeAll(() => setBaseTexts(fr))

/** Bytes of a record: i int, b byte, f float, d double, s text, k a value, o a formula. */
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
    else if (token[0] === 'k') new CValeur(constants, Number(rest)).write(out, constants)
    else out.writeObject(new CConstante(constants, Number(rest)))
  }
  return [...out.ba]
}

const list = new CListeObjets()
function add<T extends COb>(type: ClassOf<T>, definition: Parameters<typeof create<T>>[2]): T {
  const object = create(type, list, definition)
  list.add(object as never)
  return object
}

// 0 to 2 points, 3 line, 4 segment, 5 vector, 6 ray, 7 circle, 8 arc, 9 polygon, 10 frame,
// 11 linked point, 12 middle of a segment to it, 13 meets, 14 variable, 15 locus
const [a, b, c] = [0, 1, 2].map(x => add(CPointBase, { x, y: x * x }))
const line = add(CDroiteAB, { a, b })
const segment = add(CSegment, { point1: a, point2: b })
const vector = add(CVecteur, { point1: a, point2: b })
const ray = add(CDemiDroiteOA, { o: a, a: b })
const circle = add(CCercleOA, { o: a, a: b })
const arc = add(CArcDeCercle, { o: a, a: b, pointFinArc: c })
const polygon = add(CPolygone, { colPoints: [a, b, c, a] })
const rep = add(CRepere, { o: a, i: b, j: c })
const linked = add(CPointLieCercle, { cercleLie: circle })
const side = add(CSegment, { point1: linked, point2: c })
const meets = add(CIntDroiteCercle, { d: line, c: circle })
const variable = add(CVariableBornee, { nomCalcul: 't' })
const locus = add(CLieuParVariable, { pointATracer: c, variableGeneratrice: variable })

const value = (x: number) => new CValeur(list, x)
const drawn = 'b0 i-1 b0 b0 b0 b0 f1'
const named = `${drawn} b0 b16 s b1 s`
const point = `${named} b1 b0`
const free = `${point} b1`
const straight = `${named} b0 b1`
const curved = `${drawn} s b0 b1`

const rows: [COb, string][] = [
  [
    create(CPointBase, list, {
      x: 3,
      y: 4,
      nom: 'A',
      tailleNom: 20,
      decX: 5,
      decY: 6,
      tag: 't',
      motif: 9,
      fixed: true,
      marquePourTrace: true,
      masque: true,
      estElementFinal: true,
      couleur: new RgbaColor(1, 2, 3, 0.5),
    }),
    'b1 i-1 b1 b1 b2 b3 f0.5 b0 b20 sA b0 d5 d6 st b9 b1 b0 d3 d4',
  ],
  [
    create(CDroiteAB, list, {
      a,
      b: c,
      nom: '(d)',
      abscisseNom: 0.5,
      style: new StrokeStyle(list, 2, 3),
    }),
    `${drawn} b0 b16 s(d) b1 s b2 b3 d0.5 i0 i2`,
  ],
  [line, `${straight} i0 i1`],
  [ray, `${straight} i0 i1`],
  [create(CVecteur, list, { point1: b, point2: a, motifFleche: 3 }), `${straight} i1 i0 b3`],
  [create(CCercleOAB, list, { o: c, a, b }), `${curved} i2 i0 i1`],
  [create(CCercleOR, list, { o: b, r: value(5), inPixels: true }), `${curved} i1 k5 b1`],
  [meets, 'b0 i-1 i3 i7'],
  [create(CPointLieBipoint, list, { ptBipoint: meets, indiceDansBipoint: 2 }), `${point} b2 i13`],
  [
    create(CAutrePointIntersectionDroiteCercle, list, { c: circle, d: line, pointExclu: b }),
    `${point} i7 i3 i1`,
  ],
  [create(CPointLieCercle, list, { cercleLie: arc, abscisse: 0.25 }), `${free} d0.25 i8`],
  [create(CArcDeCercleDirect, list, { o: a, a: b, pointFinArc: c }), `${curved} i0 i1 i2`],
  [
    create(CBarycentre, list, {
      col: [new CNoeudPondere(list, a, value(2)), new CNoeudPondere(list, c, value(3))],
    }),
    `${point} i2 k2 i0 k3 i2`,
  ],
  [create(CPointProjete, list, { a: c, d: line }), `${point} i2 i3`],
  [
    create(CPointParMultVect, list, { antecedent: c, vect: vector, coef: value(2) }),
    `${point} i2 i5 k2`,
  ],
  [create(CPointDansRepere, list, { rep, abs: value(1), ord: value(2) }), `${point} i10 k1 k2`],
  [create(CDroiteParallele, list, { a: c, d: line }), `${straight} i2 i3`],
  [create(CBissectrice, list, { b: a, a: b, c }), `${straight} i0 i1 i2`],
  [
    create(CDroiteDirectionFixe, list, { a, droiteHorizontale: false, longueurVecteur: 7 }),
    `${straight} i0 b0 d7`,
  ],
  [create(CDroiteOm, list, { rep, o: c, m: value(2) }), `${straight} i10 i2 k2`],
  [
    create(CDroiteParEq, list, {
      rep,
      equation: new CConstante(list, 1),
      fonction: new CConstante(list, 2),
    }),
    `${straight} i10 o1 o2`,
  ],
  [polygon, `${curved} i4 i0 i1 i2 i0`],
  [
    create(CRepere, list, {
      o: a,
      i: b,
      j: c,
      quadrillageHorizontal: true,
      abscisseOrigine: value(3),
      ordonneeOrigine: value(4),
      uniteX: value(5),
      uniteY: value(6),
    }),
    `${curved} i0 i1 i2 b0 b1 b0 k3 k4 k5 k6`,
  ],
  [
    create(CPointInterieurCercle, list, {
      cercleAssocie: circle,
      rapportHomothetie: 0.5,
      anglePolaire: 2,
    }),
    `${free} i7 d0.5 d2`,
  ],
  [
    create(CPointInterieurPolygone, list, {
      polygoneAssocie: polygon,
      estSurCote: true,
      indicePremierSommet: 2,
      alpha: 0.25,
      beta: 0.75,
    }),
    `${free} i9 b1 i2 d0.25 d0.75 d0`,
  ],
  [
    create(CPointBaseEnt, list, {
      rep,
      abs: 2,
      ord: 3,
      ordLibres: false,
      ordMin: value(0),
      ordMax: value(9),
    }),
    `${free} i10 d2 d3 b1 b0 k0 k9`,
  ],
  [create(CPointClone, list, { point: c }), `${point} i2`],
  [create(CDemiDroiteClone, list, { demidroite: ray }), `${straight} i6`],
  [create(CSegmentClone, list, { point1: a, point2: b, segment }), `${straight} i0 i1 i4`],
  [create(CArcClone, list, { arc }), `${curved} i8`],
  [create(CMarqueSegment, list, { motif: 2, segmentAssocie: segment }), `${curved} b2 i4`],
  [
    create(CLieuObjetParPtLie, list, {
      elementAssocie: side,
      nombreTraces: value(9),
      pointLieGenerateur: linked,
    }),
    `${drawn} s i12 k9 i11 i2 i11 i12`,
  ],
  [
    create(CPointLieLieuParVar, list, { lieuAssocie: locus, abscisse: 0.5 }),
    `${free} d0.5 i15 d0.5`,
  ],
]

test('geometric objects are stored in these bytes', () => {
  for (const [object, expected] of rows) {
    const out = new BinaryOutputStream()
    object.write(out, list)
    expect([object.className, ...out.ba]).toEqual([object.className, ...layout(expected)])
  }
})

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
