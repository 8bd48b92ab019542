// Des carrés, chacun un peu tourné dans le précédent. Déplacez A ou B.
const a = addFreePoint(170, 540, 'A')
const b = addFreePoint(630, 540, 'B')
let carre = [
  a,
  b,
  addImPointRotation({ a: a, o: b, x: -90, hidden: true }),
  addImPointRotation({ a: b, o: a, x: 90, hidden: true }),
]
const couleurs = ['navy', 'blue', 'purple', 'red']

for (let n = 0; n < 32; n++) {
  addPolygon({ points: carre, color: couleurs[n % 4], thickness: 2 })
  const suivant = []
  for (let i = 0; i < 4; i++)
    suivant.push(addImPointDilation({ a: carre[(i + 1) % 4], o: carre[i], x: 0.1, hidden: true }))
  carre = suivant
}
