// Une table de multiplication sur un cercle : chaque nombre est relié à son produit.
const nombre = 72
const points = []
for (let n = 0; n < nombre; n++) {
  const angle = (2 * Math.PI * n) / nombre
  const x = 400 + 250 * Math.cos(angle)
  const y = 320 + 250 * Math.sin(angle)
  points.push(addFreePoint({ x: x, y: y, hidden: true }))
}

let table = 1
function suivante() {
  table++
  deleteAfter('bouton')
  addText({ text: `Table de ${table}`, x: 20, y: 60, fontSize: 22 })
  for (let n = 1; n < nombre; n++) {
    const produit = (n * table) % nombre
    if (produit !== n) addSegment(points[n], points[produit], 'purple')
  }
}

addActionButton({ text: 'Table suivante', callBack: suivante, x: 20, y: 20, tag: 'bouton' })
suivante()
