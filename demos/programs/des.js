// La somme de deux dés, lancés 500 fois.
let graine = 7
/**
 * The seed is fixed, so each run gives the same throws: 7 becomes 117649, which gives a 2. Further
 * launches continue the sequence.
 */
function de() {
  graine = (graine * 16807) % 2147483647
  return 1 + (graine % 6)
}

addActionButton('Lancer encore', lancer, 20, 20)
addText({ text: 'Somme de deux dés, 500 lancers', x: 260, y: 20, fontSize: 20, tag: 'titre' })

function barre(x, hauteur) {
  const coins = [
    [x, 540],
    [x + 44, 540],
    [x + 44, 540 - hauteur],
    [x, 540 - hauteur],
  ]
  const points = coins.map(([x, y]) => addFreePoint({ x: x, y: y, hidden: true }))
  addSurfacePoly(addPolygon({ points: points, color: 'navy' }), 'blue')
}

function lancer() {
  // Indexed by the sum itself, from 2 to 12; places 0 and 1 stay at zero.
  const effectifs = [0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]
  for (let n = 0; n < 500; n++) effectifs[de() + de()]++
  deleteAfter('titre')
  for (let somme = 2; somme <= 12; somme++) {
    const x = 60 * somme - 50
    // Four pixels a throw: 80 throws make a bar 320 high, rising from y = 540.
    barre(x, 4 * effectifs[somme])
    addText({ text: `${somme}`, x: x + 14, y: 550, fontSize: 18 })
    addText({ text: `${effectifs[somme]}`, x: x + 10, y: 512 - 4 * effectifs[somme] })
  }
}

lancer()
