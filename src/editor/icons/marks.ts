import { arc, turn } from './pen'

const angle = 'M3 20H21M3 20L14 4'

export const marks = {
  MarqueSeg: { given: 'M2 17L22 7', made: 'M8.3 8.8L11.7 17.2M12.3 6.8L15.7 15.2' },
  MarqueAng: {
    tint: `M3 20L${arc(3, 20, 11, 0, 55.5).slice(1)}Z`,
    given: angle,
    made: arc(3, 20, 11, 0, 55.5),
  },
  MarqueAngOr: { given: angle, made: turn(3, 20, 13, 0, 55.5) },
  MarqueAngOrSD: {
    given: 'M3 20H21M3 20L10 10',
    made: `${turn(3, 20, 10, 0, 55)}M18.5 2.5V10.5M14.5 6.5H22.5`,
  },
  MarqueAngOrSI: { given: 'M3 20H21M3 20L10 10', made: `${turn(3, 20, 10, 55, 0)}M14.5 6.5H22.5` },
}
