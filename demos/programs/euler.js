// Les trois centres d'un triangle sont alignés. Déplacez A, B ou C.
const a = addFreePoint(150, 480, 'A')
const b = addFreePoint(650, 450, 'B')
const c = addFreePoint(300, 120, 'C')
addPolygon({ points: [a, b, c], thickness: 3 })

/**
 * Hidden, as these sides only serve to direct the two altitudes.
 */
const ab = addLineAB({ a: a, b: b, hidden: true })
const bc = addLineAB({ a: b, b: c, hidden: true })
addIntLineLine(
  addLineAB(a, addMidpoint(b, c), '', 'green', '.'),
  addLineAB(c, addMidpoint(a, b), '', 'green', '.'),
  'G',
  'green',
  'O',
)
/**
 * Two altitudes are enough to find where all three meet.
 */
const h = addIntLineLine(
  addLinePerp(c, ab, '', 'red', '.'),
  addLinePerp(a, bc, '', 'red', '.'),
  'H',
  'red',
  'O',
)
const o = addIntLineLine(
  addLineMedAB(a, b, '', 'blue', '.'),
  addLineMedAB(b, c, '', 'blue', '.'),
  'O',
  'blue',
  'O',
)
// `o` is equally far from the three corners, so the circle through A also passes through B and C.
addCircleOA(o, a, 'blue')
addLineAB(o, h, '', 'black', '-', 3)
