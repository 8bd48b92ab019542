import { write } from './letters'
import { arrow, circle } from './pen'

const around = 'M3 3.5H21M3 20.5H21'
/** What is tied to a point stands above it, at the end of a dashed link. */
const tied = { dashed: 'M4 19L8.5 14.5', given: '•4 20' }
const line = 'M2 12L14 2'

export const displays = {
  AffichageValeur: { given: 'M2 5H22V19H2Z', made: write('3.1', 12, 16, 8) },
  AffichageValeurLiePt: {
    dashed: tied.dashed,
    given: `${tied.given}M6 2H22V14H6Z`,
    made: write('3.1', 14, 11, 6),
  },
  Commentaire: { given: around, made: write('T', 12, 17, 10) },
  CommentaireLiePt: { ...tied, made: write('T', 15, 15, 12) },
  Latex: { given: around, made: `M5 13L7 12L9.5 17L12 7H20${write('x', 16, 17, 9)}` },
  LatexLiePt: { ...tied, made: `M6 9L8 8L10.5 14L13 3H22${write('x', 17.5, 14, 10)}` },
  ImageLibre: {
    given: 'M2 4H22V20H2Z',
    made: `${circle(8, 9, 1.8)}M2 18L9 13L13 16L17.5 10.5L22 15`,
  },
  ImageLiee: {
    dashed: tied.dashed,
    given: `${tied.given}M6 2H22V14H6Z`,
    made: 'M6 12L11 7L14.5 11L17.5 8L22 12',
  },
  AffichageEq: { given: line, made: write('y=', 14, 19, 11) },
  AffichageEqLie: { ...tied, made: write('y=', 15, 12, 11) },
  AffichageCoord: { made: write('(2;1)', 12, 16, 8) },
  AffichageCoordLie: { dashed: 'M12 18V14', given: '•12 20', made: write('(2;1)', 12, 10, 7) },
  EditeurFormule: {
    given: 'M2 5H22V19H2Z',
    made: `${write('x', 7.5, 16, 9)}${write('2', 13, 11, 4)}M18 8V16`,
  },
  CreationLiaisonAff: {
    dashed: 'M8 14V19',
    given: 'M2 7H14V14H2Z•8 21',
    made: arrow(19, 3, 19, 20, 6),
  },
  SuppressionLiaisonAff: { given: 'M2 2H14V9H2Z•8 21', made: arrow(19, 21, 19, 4, 6) },
}
