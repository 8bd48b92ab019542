# Chacun prend 1, 2 ou 3 allumettes. Qui prend la dernière a perdu.
reste = 20
allumettes = []
for n in range(20):
    haut = addFreePoint({'x': 60 + 35 * n, 'y': 220, 'hidden': True})
    bas = addFreePoint({'x': 60 + 35 * n, 'y': 380, 'hidden': True})
    allumettes.append(addSegment(haut, bas, 'maroon', '-', 7))

def dire(texte):
    deleteAfter('regle')
    addText({'text': texte, 'x': 60, 'y': 440, 'fontSize': 24, 'color': 'blue'})

def enlever(nombre):
    global reste
    for n in range(nombre):
        reste -= 1
        setHidden(allumettes[reste])

def jouer(nombre):
    if reste == 0 or nombre > reste:
        return
    enlever(nombre)
    if reste == 0:
        return dire('Vous avez pris la dernière : perdu !')
    choix = min(reste, (reste + 3) % 4 or 1)
    enlever(choix)
    dire('Je dois prendre la dernière : bravo !' if reste == 0 else f"J'en prends {choix}. À vous !")

addActionButton('Prendre 1', lambda: jouer(1), 60, 120)
addActionButton('Prendre 2', lambda: jouer(2), 190, 120)
addActionButton('Prendre 3', lambda: jouer(3), 320, 120)
addText({'text': 'Qui prend la dernière a perdu.', 'x': 60, 'y': 50, 'fontSize': 24, 'tag': 'regle'})
dire('À vous de commencer.')
