/** Look and limits of the interface; sizes in pixels. */
const topIconSize = 32
const leftIconSize = 34
const arrowIconWidth = 18
const rightPanelWidth = 92
const lineStyleWidth = 0.6 * rightPanelWidth
const buttonStyleWidth = (rightPanelWidth - lineStyleWidth) / 2

export const UiConstants = {
  /** The longest time between the presses of a double click, in milliseconds. */
  dblClickDelay: 400,
  buttonBackGroundColor: '#F4F4F5',
  buttonFrameColor: '#BCBCBF',
  buttonActivatedBackGroundColor: '#B8E2E5',
  /** The protocol lists at most the objects up to this index. */
  nbObjMaxProto: 4000,
  rapportZoomPlus: 1.15,
  rapportZoomMoins: 1 / 1.15,
  /** Line styles offered by the style panel, with the keys of their names. */
  tableStyleTrait: [
    [0, 'traitContinu'],
    [1, 'traitPointille'],
    [2, 'traitTrait'],
    [3, 'traitPointPoint'],
    [4, 'traitPointPointPoint'],
    [5, 'traitLongTrait'],
  ],

  // The program reads none of the rest, but pages may.
  topIconSize,
  leftIconSize,
  arrowIconWidth,
  buttonStopWidth: 48,
  buttonStroke: '#BCBCBF',
  buttonFill: '#F4F4F5',
  rightPanelWidth,
  colorButtonHeight: 18,
  sliderThickness: 1,
  lineStyle: 0,
  sliderColor: 'black',
  sliderButtonColor: 'blue',
  sliderRadius: 4,
  sliderDigitsFontSize: 13,
  sliderGap: 4,
  sliderHeight: 20,
  colorChoicePanelHeight: 24,
  previewFillHeight: 28,
  horGap: 3,
  zoomFactorMax: 1.75,
  zoomFactorMaxForEx: 1.25,
  svgPanelWidth: leftIconSize + arrowIconWidth,
  toolbarHeight: topIconSize + 2,
  colorButtonWidth: (rightPanelWidth - 4) / 4,
  lineStyleWidth,
  buttonStyleWidth,
  lineStyleButtonHeight: (5 * buttonStyleWidth) / 6,
  buttonMarqueWidth: rightPanelWidth / 5,
  buttonFillWidth: rightPanelWidth / 3,
  buttonFillHeight: 15,
  colorPalette: [
    ['#FFFFFF', '#FAFAFA', '#F2F2F2', '#E6E6E6', '#D8D8D8', '#BDBDBD', '#A4A4A4', '#848484'],
    ['#FBEFF2', '#F8E0E6', '#F6CED8', '#F5A9BC', '#F7819F', '#FA5882', '#FE2E64', '#FF0040'],
    ['#FBEFFB', '#F8E0F7', '#F6CEF5', '#F5A9F2', '#F781F3', '#FA58F4', '#FE2EF7', '#FF00FF'],
    ['#F5EFFB', '#ECE0F8', '#E3CEF6', '#D0A9F5', '#BE81F7', '#AC58FA', '#9A2EFE', '#8000FF'],
    ['#EFEFFB', '#E0E0F8', '#CECEF6', '#A9A9F5', '#8181F7', '#5858FA', '#2E2EFE', '#0000FF'],
    ['#EFFBFB', '#E0F8F7', '#CEF6F5', '#A9F5F2', '#81F7F3', '#58FAF4', '#2EFEF7', '#00FFFF'],
    ['#F2FBEF', '#F5FBEF', '#ECF8E0', '#E3F6CE', '#D0F5A9', '#BEF781', '#ACFA58', '#9AFE2E'],
    ['#FBFBEF', '#F7F8E0', '#F5F6CE', '#F2F5A9', '#F3F781', '#F4FA58', '#F7FE2E', '#FFFF00'],
    ['#FBF8EF', '#F7F2E0', '#F5ECCE', '#F3E2A9', '#F5DA81', '#F7D358', '#FACC2E', '#FFBF00'],
  ],
} as const

/** Version of the figure format: the one written, and the highest one read. */
export const formatVersion = 23

export const uniteRadian = 0
export const uniteDegre = 1
export type AngleUnit = typeof uniteRadian | typeof uniteDegre
export const convDegreEnRadian = Math.PI / 180
export const convRadianEnDegre = 180 / Math.PI

/** The usual angles, which dialogs offer in the figure's unit. */
export const angleChoicesDegrees: readonly string[] =
  '90 -90 60 -60 30 -30 45 -45 120 -120 135 -135'.split(' ')
export const angleChoicesRadians: readonly string[] =
  'pi/2 -pi/2 pi/3 -pi/3 pi/6 -pi/6 pi/4 -pi/4 2*pi/3 -2*pi/3 3*pi/4 -3*pi/4'.split(' ')

/** Distance within which an object counts as under the pointer. */
export const pointerTolerance = { touch: 20, mouse: 10 } as const

/** Presses that follow sooner, in milliseconds, are never meant as two: a worn button gives them too. */
export const singlePress = 80

export const defaultFillOpacity = 0.2

/** The disc that magnifies the figure around a dragged point. */
export const lens = {
  radius: 50,
  offsetX: -10,
  offsetY: -60,
  magnification: 1.4,
  discOpacity: 0.2,
  copyOpacity: 0.7,
} as const

export const textFont = 'Roboto, "Noto Sans Arabic", sans-serif'
export const figureFileExtension = 'kvf'
/** Files that hold a single construction. */
export const constructionFileExtension = 'kvc'
export const figureDataType = 'application-x/Korvantix'

/** Shapes in one path: with very many, a browser takes longer to paint them where they cross. */
export const mostOutlines = 100
