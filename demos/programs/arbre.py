# Un arbre de carrés. Déplacez A et B, ou changez l'angle.
a = addFreePoint(360, 560, 'A')
b = addFreePoint(450, 560, 'B')
addVariable('angle', 80, 10, 170, 10, True)

def branche(a, b, etage):
    c = addImPointRotation({'a': a, 'o': b, 'x': -90, 'hidden': True})
    d = addImPointRotation({'a': b, 'o': a, 'x': 90, 'hidden': True})
    couleur = 'maroon' if etage > 3 else 'green'
    addSurfacePoly(addPolygon({'points': [a, b, c, d], 'color': couleur}), couleur)
    if etage == 1:
        return
    m = addMidpoint({'a': c, 'b': d, 'hidden': True})
    e = addImPointRotation({'a': c, 'o': m, 'x': 'angle', 'hidden': True})
    branche(d, e, etage - 1)
    branche(e, c, etage - 1)

branche(a, b, 6)
