# Une table de multiplication sur un cercle : chaque nombre est relié à son produit.
from math import cos, pi, sin

nombre = 72
points = []
for n in range(nombre):
    angle = (2 * pi * n) / nombre
    x = 400 + 250 * cos(angle)
    y = 320 + 250 * sin(angle)
    points.append(addFreePoint({'x': x, 'y': y, 'hidden': True}))

table = 1
def suivante():
    global table
    table += 1
    deleteAfter('bouton')
    addText({'text': f'Table de {table}', 'x': 20, 'y': 60, 'fontSize': 22})
    for n in range(1, nombre):
        produit = (n * table) % nombre
        if produit != n:
            addSegment(points[n], points[produit], 'purple')

addActionButton({'text': 'Table suivante', 'callBack': suivante, 'x': 20, 'y': 20, 'tag': 'bouton'})
suivante()
