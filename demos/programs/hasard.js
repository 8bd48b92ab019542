// Mille points au hasard : la part de ceux du quart de disque donne une valeur de pi.
let graine = 42
function hasard() {
  graine = (graine * 16807) % 2147483647
  return graine / 2147483647
}

let dedans = 0
for (let n = 0; n < 1000; n++) {
  const x = hasard()
  const y = hasard()
  const touche = x * x + y * y < 1
  if (touche) dedans++
  addFreePoint(150 + 500 * x, 560 - 500 * y, '', touche ? 'red' : 'blue', '.')
}
addText({ text: `${dedans} points rouges sur 1000`, x: 150, y: 5, fontSize: 20 })
addText({ text: `pi vaut environ ${(4 * dedans) / 1000}`, x: 430, y: 5, fontSize: 20 })
