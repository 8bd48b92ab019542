import { RgbaColor } from '../base/colors'
import {
  defaultFillOpacity,
  figureDataType,
  figureFileExtension,
  formatVersion,
} from '../base/constants'
import { download } from '../base/dom'
import { base64Encode } from '../base/figureCode'
import { Kept } from '../base/Kept'
import { type BinaryInputStream, BinaryOutputStream, nat_noImage } from '../base/stream'
import { getUiLanguage } from '../base/texts'
import { WindowSize } from '../base/values'
import type { CElementGraphique } from '../model/CElementGraphique'
import { readList, writeList } from '../model/listRecord'
import { CListeFigure } from './CListeFigure'
import { CPrototype } from './CPrototype'
import { pictureSize } from './pictureSize'

const signature = 'KorvantixFile1.0'

/** A page gives a figure all the room it wants, and a damaged one would want millions of pixels. */
const largestDimMin = 20_000

const leastSize = (stored: number) => Math.min(Math.max(stored, 0), largestDimMin)

/** One figure: its objects, its constructions, and the options that are saved with it. */
export class CKorvantixDoc extends Kept {
  /** Page id of the figure's SVG. */
  readonly idDoc: string
  readonly displayOnLoad: boolean
  /** Reacts to the pointer. */
  isActive: boolean
  readonly listePr: CListeFigure
  numeroVersion = formatVersion
  language: string = getUiLanguage()
  texteFigure = ''
  /** Least drawing size that the figure asks for. */
  dimMinFig = new WindowSize(0, 0)
  /** Present drawing size. */
  dimf = new WindowSize(0, 0)
  /** How much of it the page shows at once. */
  dimWork: WindowSize | null = null
  tablePrototypes: CPrototype[] = []
  isDirty = false
  /** Has been drawn since it was read. */
  isDisplayed = false

  couleurFond = RgbaColor.white
  /** Bytes of the background picture's file. */
  imageFond: Uint8Array | null = null
  natImageFond: number = nat_noImage
  widthImageFond = 0
  heightImageFond = 0
  imageFondVisible = true
  modeTraceActive = false
  /** The page element that shows the figure, while it is shown. */
  svg: SVGSVGElement | null = null
  /** Hidden objects are shown too, to be chosen from. */
  masquesVisibles = false
  /** The layer under the figure that holds its traces. */
  gTraces: SVGGElement | null = null
  /** Opacity of fills in figures whose objects store none. */
  opacity = defaultFillOpacity

  /** The listed tools are forbidden, or else the only ones allowed. */
  itemsCochesInterdits = true
  listeIdMenus: number[] = []
  /** Texts and loci of objects cannot be dragged; neither can angle marks. */
  affichagesFiges = false
  marquesAnglesFigees = false
  buttonValueAllowed = true
  buttonFunctionAllowed = true

  pointCapture: CElementGraphique | null = null
  /** The kind of pointer now acting, and whether a mouse ever has. */
  type: '' | 'mouse' | 'touch' = ''
  hasMouse = false
  defaultCursor = 'default'
  /** What host pages listen to in the whole figure. */
  cbmap: Map<string, EventListenerObject & { doc: CKorvantixDoc }> | null = null
  wheelListener: ((event: WheelEvent) => void) | null = null

  constructor(idDoc: string, displayOnLoad = true, isActive = true, decimalDot = true) {
    super()
    this.idDoc = idDoc
    this.displayOnLoad = displayOnLoad
    this.isActive = isActive
    this.listePr = new CListeFigure('radian', idDoc, decimalDot)
    this.listePr.associeA(this)
  }

  getList(): CListeFigure {
    return this.listePr
  }

  toolDispo(id: number): boolean {
    return id === -1 || this.listeIdMenus.includes(id) !== this.itemsCochesInterdits
  }

  /** Reads a whole figure. After a failure the document is not to be used. */
  read(stream: BinaryInputStream): void {
    const start = String.fromCharCode(...stream.readBytes(signature.length))
    // Its end has changed with the versions.
    if (start.slice(0, 6) !== signature.slice(0, 6)) throw new Error('Base64Err')
    const version = stream.readInt() || 5
    if (version > formatVersion || version < 0) throw new Error('VersionErr')
    this.opacity = version >= 20 ? defaultFillOpacity : version >= 6 ? stream.readFloat() : 1
    this.language = stream.readUTF()
    this.couleurFond = new RgbaColor(stream.readByte(), stream.readByte(), stream.readByte())
    this.readPicture(stream, version)
    this.itemsCochesInterdits = stream.readBoolean()
    this.listeIdMenus = Array.from({ length: stream.readCount(4) }, () => stream.readWhole())
    if (version < 15) {
      stream.readUTF()
      for (let i = 0; i < 5; i++) stream.readByte()
    }
    this.texteFigure = stream.readUTF()
    const least = new WindowSize(leastSize(stream.readInt()), leastSize(stream.readInt()))
    this.dimMinFig = version < 23 ? new WindowSize(0, 0) : least
    this.affichagesFiges = stream.readBoolean()
    this.marquesAnglesFigees = stream.readBoolean()
    this.buttonValueAllowed = version < 10 || stream.readBoolean()
    this.buttonFunctionAllowed = version < 10 || stream.readBoolean()
    this.readPrototypes(stream, version)
    this.listePr.numeroVersion = version
    readList(this.listePr, stream)
    this.listePr.numeroVersion = formatVersion
  }

  private readPicture(stream: BinaryInputStream, version: number): void {
    this.natImageFond = nat_noImage
    this.imageFond = null
    if (version < 8) {
      stream.readUTF()
      return
    }
    this.imageFondVisible = stream.readBoolean()
    this.modeTraceActive = stream.readBoolean()
    this.natImageFond = stream.readByte()
    if (this.natImageFond === nat_noImage) return
    this.imageFond = stream.readBufferedImage()
    const stored = version > 10 && new WindowSize(stream.readInt(), stream.readInt())
    // Older figures take the picture at the size it has.
    const { x, y } = stored && stored.x > 0 && stored.y > 0 ? stored : pictureSize(this.imageFond)
    this.widthImageFond = x
    this.heightImageFond = y
  }

  write(stream: BinaryOutputStream): void {
    this.listePr.auRepos(() => this.writeAll(stream))
  }

  private writeAll(stream: BinaryOutputStream): void {
    stream.writeCString(signature)
    stream.writeInt(formatVersion)
    stream.writeUTF(this.language)
    stream.writeByte(this.couleurFond.red)
    stream.writeByte(this.couleurFond.green)
    stream.writeByte(this.couleurFond.blue)
    stream.writeBoolean(this.imageFondVisible)
    stream.writeBoolean(this.modeTraceActive)
    stream.writeByte(this.imageFond === null ? nat_noImage : this.natImageFond)
    if (this.imageFond !== null) {
      stream.writeBufferedImage(this.imageFond)
      stream.writeInt(this.widthImageFond)
      stream.writeInt(this.heightImageFond)
    }
    stream.writeBoolean(this.itemsCochesInterdits)
    stream.writeInt(this.listeIdMenus.length)
    for (const id of this.listeIdMenus) stream.writeInt(id)
    try {
      stream.writeUTF(this.texteFigure)
    } catch (error) {
      throw new Error(`texteFigure: ${(error as Error).message}`, { cause: error })
    }
    stream.writeInt(this.dimMinFig.x)
    stream.writeInt(this.dimMinFig.y)
    stream.writeBoolean(this.affichagesFiges)
    stream.writeBoolean(this.marquesAnglesFigees)
    stream.writeBoolean(this.buttonValueAllowed)
    stream.writeBoolean(this.buttonFunctionAllowed)
    stream.writeInt(this.tablePrototypes.length)
    for (const proto of this.tablePrototypes) proto.write(stream)
    writeList(this.listePr, stream)
  }

  /** All are there before the first is read, since the macros in each can apply any other. */
  private readPrototypes(stream: BinaryInputStream, version: number): void {
    const length = stream.readCount(CPrototype.leastBytes)
    this.tablePrototypes = Array.from({ length }, () => new CPrototype(this.listePr))
    for (const proto of this.tablePrototypes) proto.read(stream, version)
  }

  /** Adds a construction; a construction file holds one such record and nothing else. */
  addPrototype(stream: BinaryInputStream, version = formatVersion): CPrototype {
    const proto = new CPrototype(this.listePr)
    proto.read(stream, version)
    this.tablePrototypes.push(proto)
    return proto
  }

  getPrototype(name: string): CPrototype | null {
    return this.tablePrototypes.find(proto => proto.nom === name) ?? null
  }

  /** The bytes of a figure file. */
  getBytes(): Uint8Array<ArrayBuffer> {
    const stream = new BinaryOutputStream()
    this.write(stream)
    return stream.ba
  }

  /** The figure as it is now, with what its reader has typed and moved. */
  getBase64Code(): string {
    return base64Encode(this.getBytes())
  }

  override toString(): string {
    return this.getBase64Code()
  }

  getBlob(bytes = this.getBytes()): Blob {
    return new Blob([bytes], { type: figureDataType })
  }

  /** Offers the figure as a file to the browser's downloads. */
  saveAs(name: string, bytes?: Uint8Array<ArrayBuffer>): void {
    download(`${name}.${figureFileExtension}`, this.getBlob(bytes))
    this.isDirty = false
  }

  /** Marks the figure as changed or saved; the desktop program shows it in its window. */
  setDirty(tellShell: boolean, dirty: boolean): void {
    this.isDirty = dirty
    const { setDocumentDirty: tell } = globalThis as { setDocumentDirty?: unknown }
    // An element of a page can have that id.
    if (tellShell && typeof tell === 'function') tell(dirty)
  }
}
