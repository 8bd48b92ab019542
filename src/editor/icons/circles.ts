import { write } from './letters'
import { arc, circle, turn } from './pen'

const ring = circle(12, 12, 9)
const corner = 'M4 20H20M4 20V4•4 20'
const protractor = (x: number, y: number, radius: number) =>
  `${arc(x, y, radius, 0, 180)}ZM${x} ${y - radius}V${y - radius + 2.5}`

export const circles = {
  CerOA: { given: '•12 12•21 12', made: ring },
  CerOR: {
    given: `•9.5 14M9.5 14L14.8 8.7${write('r', 20, 9.5, 11)}`,
    made: circle(9.5, 14, 7.5),
  },
  CerOAB: { given: '•10 3.5M10 4L4 19M10 4L16 17', made: 'M9 21.5Q17.5 20.5 21.5 12.5' },
  ArcPetit: { given: corner, made: arc(4, 20, 16, 0, 90) },
  ArcGrand: { given: '•12 12M12 3V12H21', made: arc(12, 12, 9, 90, 360) },
  ArcParRapporteur: { given: protractor(8, 19, 6), made: arc(8, 19, 13.5, 0, 90) },
  ArcGrandParRapporteur: { given: protractor(12, 15, 6.2), made: arc(12, 12, 9.5, 90, 360) },
  ArcDirect: { given: '•4 20M4 20H20•20 20', made: turn(4, 20, 16, 0, 90) },
  ArcIndirect: { given: '•4 20M4 20V4•4 4', made: turn(4, 20, 16, 90, 0) },
  ArcPetitParAng: { given: write('α', 9, 19, 12), made: arc(4, 20, 16, 0, 90) },
  ArcGrandParAng: { given: write('α', 12, 16, 12), made: arc(12, 12, 9.5, 90, 360) },
  ArcDirectParAng: { given: write('α', 9, 19, 12), made: turn(4, 20, 16, 0, 90) },
  ArcIndirectParAng: { given: write('α', 9, 19, 12), made: turn(4, 20, 16, 90, 0) },
}
