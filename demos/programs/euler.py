# Les trois centres d'un triangle sont alignés. Déplacez A, B ou C.
a = addFreePoint(150, 480, 'A')
b = addFreePoint(650, 450, 'B')
c = addFreePoint(300, 120, 'C')
addPolygon({'points': [a, b, c], 'thickness': 3})

ab = addLineAB({'a': a, 'b': b, 'hidden': True})
bc = addLineAB({'a': b, 'b': c, 'hidden': True})
addIntLineLine(
    addLineAB(a, addMidpoint(b, c), '', 'green', '.'),
    addLineAB(c, addMidpoint(a, b), '', 'green', '.'),
    'G', 'green', 'O',
)
h = addIntLineLine(
    addLinePerp(c, ab, '', 'red', '.'),
    addLinePerp(a, bc, '', 'red', '.'),
    'H', 'red', 'O',
)
o = addIntLineLine(
    addLineMedAB(a, b, '', 'blue', '.'),
    addLineMedAB(b, c, '', 'blue', '.'),
    'O', 'blue', 'O',
)
addCircleOA(o, a, 'blue')
addLineAB(o, h, '', 'black', '-', 3)
