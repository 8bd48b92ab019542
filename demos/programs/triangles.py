# Des triangles dans des triangles. Déplacez A, B ou C.
a = addFreePoint(120, 540, 'A')
b = addFreePoint(680, 540, 'B')
c = addFreePoint(400, 60, 'C')

def triangle(a, b, c, etage):
    if etage == 0:
        addSurfacePoly(addPolygon({'points': [a, b, c], 'color': 'purple'}), 'purple')
        return
    d = addMidpoint({'a': b, 'b': c, 'hidden': True})
    e = addMidpoint({'a': a, 'b': c, 'hidden': True})
    f = addMidpoint({'a': a, 'b': b, 'hidden': True})
    triangle(a, f, e, etage - 1)
    triangle(f, b, d, etage - 1)
    triangle(e, d, c, etage - 1)

triangle(a, b, c, 4)
