# La somme de deux dés, lancés 500 fois.
graine = 7
def de():
    global graine
    graine = (graine * 16807) % 2147483647
    return 1 + graine % 6

def barre(x, hauteur):
    coins = [(x, 540), (x + 44, 540), (x + 44, 540 - hauteur), (x, 540 - hauteur)]
    points = [addFreePoint({'x': x, 'y': y, 'hidden': True}) for x, y in coins]
    addSurfacePoly(addPolygon({'points': points, 'color': 'navy'}), 'blue')

def lancer():
    effectifs = [0] * 13
    for n in range(500):
        effectifs[de() + de()] += 1
    deleteAfter('titre')
    for somme in range(2, 13):
        x = 60 * somme - 50
        barre(x, 4 * effectifs[somme])
        addText({'text': str(somme), 'x': x + 14, 'y': 550, 'fontSize': 18})
        addText({'text': str(effectifs[somme]), 'x': x + 10, 'y': 512 - 4 * effectifs[somme]})

addActionButton('Lancer encore', lancer, 20, 20)
addText({'text': 'Somme de deux dés, 500 lancers', 'x': 260, 'y': 20, 'fontSize': 20, 'tag': 'titre'})
lancer()
