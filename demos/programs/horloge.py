# Une horloge à l'heure. Son bouton la met en marche.
from datetime import datetime
from math import cos, pi, sin

centre = addFreePoint({'x': 400, 'y': 300, 'hidden': True})
addCircleOA(centre, addFreePoint({'x': 400, 'y': 60, 'hidden': True}), 'navy', '-', 4)

def place(tours, rayon):
    angle = 2 * pi * tours
    return 400 + rayon * sin(angle), 300 - rayon * cos(angle)

for heure in range(1, 13):
    x, y = place(heure / 12, 205)
    addText({'text': str(heure), 'x': x, 'y': y, 'fontSize': 24, 'hAlign': 'center', 'vAlign': 'middle'})

def aiguille(couleur, epaisseur):
    bout = addFreePoint({'x': 400, 'y': 200, 'hidden': True})
    addSegment(centre, bout, couleur, '-', epaisseur)
    return bout

heures = aiguille('black', 7)
minutes = aiguille('black', 4)
secondes = aiguille('red', 2)

def avancer():
    maintenant = datetime.now()
    s = maintenant.second
    m = maintenant.minute + s / 60
    h = maintenant.hour + m / 60
    setFreePointPosition(heures, *place(h / 12, 120))
    setFreePointPosition(minutes, *place(m / 60, 170))
    setFreePointPosition(secondes, *place(s / 60, 180))

avancer()
addTimerButton(avancer, 1)
