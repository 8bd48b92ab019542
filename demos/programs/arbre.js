// Un arbre de carrés. Déplacez A et B, ou changez l'angle.
const a = addFreePoint(360, 560, 'A')
const b = addFreePoint(450, 560, 'B')
addVariable('angle', 80, 10, 170, 10, true)

/**
 * Draws a square on [ab], then two smaller trees on its far side; 6 levels make 63 squares.
 */
function branche(a, b, etage) {
  const c = addImPointRotation({ a: a, o: b, x: -90, hidden: true })
  const d = addImPointRotation({ a: b, o: a, x: 90, hidden: true })
  const couleur = etage > 3 ? 'maroon' : 'green'
  addSurfacePoly(addPolygon({ points: [a, b, c, d], color: couleur }), couleur)
  if (etage === 1) return
  const m = addMidpoint({ a: c, b: d, hidden: true })
  // `e` turns around the middle of [cd], so the triangle c, d, e has its right angle at `e`.
  const e = addImPointRotation({ a: c, o: m, x: 'angle', hidden: true })
  branche(d, e, etage - 1)
  branche(e, c, etage - 1)
}

branche(a, b, 6)
