// Une horloge à l'heure. Son bouton la met en marche.
const centre = addFreePoint({ x: 400, y: 300, hidden: true })
addCircleOA(centre, addFreePoint({ x: 400, y: 60, hidden: true }), 'navy', '-', 4)

/**
 * Turns are counted clockwise from the top, with y growing downwards: a quarter turn gives [400 +
 * rayon, 300].
 */
function place(tours, rayon) {
  const angle = 2 * Math.PI * tours
  return [400 + rayon * Math.sin(angle), 300 - rayon * Math.cos(angle)]
}

for (let heure = 1; heure <= 12; heure++) {
  const [x, y] = place(heure / 12, 205)
  addText({ text: `${heure}`, x: x, y: y, fontSize: 24, hAlign: 'center', vAlign: 'middle' })
}

/**
 * Gives back the tip, the only end that `avancer` has to move.
 */
function aiguille(couleur, epaisseur) {
  const bout = addFreePoint({ x: 400, y: 200, hidden: true })
  addSegment(centre, bout, couleur, '-', epaisseur)
  return bout
}

const heures = aiguille('black', 7)
const minutes = aiguille('black', 4)
const secondes = aiguille('red', 2)

function avancer() {
  const maintenant = new Date()
  const s = maintenant.getSeconds()
  const m = maintenant.getMinutes() + s / 60
  // The fraction moves the hand between hours: 3:30 gives 3.5. At 15:00 it makes 1.25 turns, the
  // same place as 3.
  const h = maintenant.getHours() + m / 60
  setFreePointPosition(heures, ...place(h / 12, 120))
  setFreePointPosition(minutes, ...place(m / 60, 170))
  setFreePointPosition(secondes, ...place(s / 60, 180))
}

// Sets the hands at once, before the timer is started.
avancer()
addTimerButton(avancer, 1)
