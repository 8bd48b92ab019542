import { write } from './letters'
import { arrow, turn } from './pen'

/** A piece of a puzzle, with room for a sign at its upper right. */
const given = 'M2 10H5.2A2.6 2.6 0 1 1 9.8 10H13V13.2A2.6 2.6 0 1 1 13 17.8V21.5H2Z'
/** One that takes something in, and one that gives something out. */
const taking = 'M13 10H15.4A2.4 2.4 0 1 1 19.6 10H22V21H13Z'
const entering = arrow(2, 16, 10, 16)
const giving = 'M2 10H4.4A2.4 2.4 0 1 1 8.6 10H11V21H2Z'
const leaving = arrow(13.5, 16, 22, 16)

export const constructions = {
  CreationConst: { given, made: 'M18 2V10M14 6H22' },
  GestionConst: { given, made: 'M14 3H22M14 6.5H22M14 10H22' },
  ModifConst: { given, made: 'M13 11.5L13.8 8L19 2.8L21.7 5.5L16.5 10.7Z' },
  SupConst: { given, made: 'M14.5 2.5L21.5 9.5M21.5 2.5L14.5 9.5' },
  SaveConst: { given, made: `${arrow(18, 1.5, 18, 8, 4.5)}M14 11H22` },
  AddConst: { given, made: 'M13.5 10.5V2H17L18.2 4H22V10.5Z' },
  ImpConstFig: { given, made: 'M15 2V10.5L22 6.2Z' },
  FusionImpConst: {
    given: 'M11 9.5V6H2V18H11V14.5',
    made: 'M13.5 6H22V18H13.5V14.5H11.5A2.6 2.6 0 1 1 11.5 9.5H13.5Z',
  },
  FusionImpByName: {
    given: `M10.5 4.5V2H3V12H10.5V9.5${write('A', 6, 22, 7)}`,
    made: `M13.5 2H21V12H13.5V9.5H12A2.5 2.5 0 1 1 12 4.5H13.5Z${write('B', 18, 22, 7)}`,
  },
  ChoixSrcGraphConst: { given: taking, made: `●5.5 6 3.6${entering}` },
  ChoixSrcNumConst: { given: taking, made: write('12', 6, 10, 8) + entering },
  ChoixFinGraphConst: { given: giving, made: `●18.5 6 3.6${leaving}` },
  ChoixFinNumConst: { given: giving, made: write('12', 18, 10, 8) + leaving },
  FinirConst: { given, made: 'M13.5 6L16.5 9.5L22 2.5' },
  ReInitConst: { given, made: turn(17, 6, 4, 110, 400, 3.6) },
}
