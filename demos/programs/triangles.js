// Des triangles dans des triangles. Déplacez A, B ou C.
const a = addFreePoint(120, 540, 'A')
const b = addFreePoint(680, 540, 'B')
const c = addFreePoint(400, 60, 'C')

/**
 * Splits into the three corner triangles and leaves the middle one empty; only the last level is
 * filled, so 4 levels give 81 triangles.
 */
function triangle(a, b, c, etage) {
  if (etage === 0) {
    addSurfacePoly(addPolygon({ points: [a, b, c], color: 'purple' }), 'purple')
    return
  }
  const d = addMidpoint({ a: b, b: c, hidden: true })
  const e = addMidpoint({ a: a, b: c, hidden: true })
  const f = addMidpoint({ a: a, b: b, hidden: true })
  triangle(a, f, e, etage - 1)
  triangle(f, b, d, etage - 1)
  triangle(e, d, c, etage - 1)
}

triangle(a, b, c, 4)
