// Chacun prend 1, 2 ou 3 allumettes. Qui prend la dernière a perdu.
let reste = 20
const allumettes = []
for (let n = 0; n < 20; n++) {
  const haut = addFreePoint({ x: 60 + 35 * n, y: 220, hidden: true })
  const bas = addFreePoint({ x: 60 + 35 * n, y: 380, hidden: true })
  allumettes.push(addSegment(haut, bas, 'maroon', '-', 7))
}

/**
 * Clears what was added after the rule, so a new message replaces the last one; matches and
 * buttons, added before the rule, stay.
 */
function dire(texte) {
  deleteAfter('regle')
  addText({ text: texte, x: 60, y: 440, fontSize: 24, color: 'blue' })
}

function enlever(nombre) {
  // `reste` is also the index just past the last visible match: with 20 left, number 19 is hidden
  // first.
  for (let n = 0; n < nombre; n++) setHidden(allumettes[--reste])
}

function jouer(nombre) {
  if (reste === 0 || nombre > reste) return
  enlever(nombre)
  if (reste === 0) return dire('Vous avez pris la dernière : perdu !')
  // Leaves one more than a multiple of 4 where possible: from 19 it takes 2, leaving 17. From 17
  // the remainder is 0, so it takes 1.
  const choix = Math.min(reste, (reste + 3) % 4 || 1)
  enlever(choix)
  dire(reste === 0 ? 'Je dois prendre la dernière : bravo !' : `J'en prends ${choix}. À vous !`)
}

addActionButton('Prendre 1', () => jouer(1), 60, 120)
addActionButton('Prendre 2', () => jouer(2), 190, 120)
addActionButton('Prendre 3', () => jouer(3), 320, 120)
addText({ text: 'Qui prend la dernière a perdu.', x: 60, y: 50, fontSize: 24, tag: 'regle' })
dire('À vous de commencer.')
