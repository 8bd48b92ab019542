# Des carrés, chacun un peu tourné dans le précédent. Déplacez A ou B.
a = addFreePoint(170, 540, 'A')
b = addFreePoint(630, 540, 'B')
carre = [
    a,
    b,
    addImPointRotation({'a': a, 'o': b, 'x': -90, 'hidden': True}),
    addImPointRotation({'a': b, 'o': a, 'x': 90, 'hidden': True}),
]
couleurs = ['navy', 'blue', 'purple', 'red']

for n in range(32):
    addPolygon({'points': carre, 'color': couleurs[n % 4], 'thickness': 2})
    suivant = []
    for i in range(4):
        suivant.append(addImPointDilation({'a': carre[(i + 1) % 4], 'o': carre[i], 'x': 0.1, 'hidden': True}))
    carre = suivant
