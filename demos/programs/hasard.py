# Mille points au hasard : la part de ceux du quart de disque donne une valeur de pi.
graine = 42
def hasard():
    global graine
    graine = (graine * 16807) % 2147483647
    return graine / 2147483647

dedans = 0
for n in range(1000):
    x = hasard()
    y = hasard()
    touche = x * x + y * y < 1
    if touche:
        dedans += 1
    addFreePoint(150 + 500 * x, 560 - 500 * y, '', 'red' if touche else 'blue', '.')
addText({'text': f'{dedans} points rouges sur 1000', 'x': 150, 'y': 5, 'fontSize': 20})
addText({'text': f'pi vaut environ {4 * dedans / 1000}', 'x': 430, 'y': 5, 'fontSize': 20})
