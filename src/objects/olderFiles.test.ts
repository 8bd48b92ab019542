import { expect, test } from 'vitest'
import { CValeur } from '../calculation/objects/CValeur'
import { CConstante } from '../calculation/tree/leaves'
import { formatVersion } from '../kernel/base/constants'
import { BinaryInputStream } from '../kernel/base/stream'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../kernel/model/COb'
import { type Field, recordOf } from '../kernel/model/record'
import { classRegistry } from './registerAll'

const gif = Buffer.from('47494638396100022c01', 'hex')

/** A file that has whatever it is asked for, and notes what that was. */
class AnyFile extends BinaryInputStream {
  private asked: string[] = []

  /** A whole figure begins with its version. */
  constructor(private version = -1) {
    super([])
  }

  /** What was asked for since the last time. */
  noted(): string {
    const { asked } = this
    this.asked = []
    return asked.join(' ')
  }

  private give<T>(kind: string, value: T): T {
    this.asked.push(kind)
    return value
  }

  override readInt(): number {
    const { version } = this
    this.version = -1
    return this.give('int', version)
  }

  override readWhole = () => this.give('int', 0)
  override readCount = () => this.give('count', 0)
  override readShortInt = () => this.give('short', 0)
  override readByte = () => this.give('byte', 0)
  override readBoolean = () => this.give('bool', false)
  override readDouble = () => this.give('double', 0)
  override readFloat = () => this.give('float', 0)
  override readUTF = () => this.give('text', '')
  override readBytes = () => this.give('signature', Buffer.from('KorvantixFile1.0'))
  override readBufferedImage = () => this.give('picture', gif)
  override readObject = (list: CListeObjets) => this.give('formula', new CConstante(list, 0))
}

/** What a file holds for a field, or what an object is that was stored without. */
function fieldIn(type: ClassOf<COb>, field: Field, format: number, version?: number): string {
  const list = new CListeObjets()
  list.numeroVersion = format
  const [object, file] = [new type(list), new AnyFile()]
  object.nVersion = version ?? object.nVersion
  try {
    field.read(object, file, list)
  } catch {
    // There is no object that it could refer to.
  }
  const value = Reflect.get(object, field.name)
  const known = value instanceof CValeur ? value.chaineInfo() : value
  const isTold = ['number', 'boolean', 'string'].includes(typeof known)
  return file.noted() || (isTold ? `nothing (${known})` : 'nothing')
}

/** What a file holds for each option of a figure, and then of its objects. */
function figureIn(version: number): ReadonlyMap<string, string> {
  const [file, doc, parts] = [new AnyFile(version), new CKorvantixDoc('fig'), new Map()]
  const set = (_: CKorvantixDoc, name: string, value: unknown) => {
    parts.set(name, file.noted() || 'nothing')
    return Reflect.set(doc, name, value)
  }
  new Proxy(doc, { set } as ProxyHandler<CKorvantixDoc>).read(file)
  return parts.set('objects', file.noted())
}

/**
 * What older files hold in another way than those of today. Users have such files: new lines can come, but
 * where one changes or goes, theirs are read wrongly.
 */
test('a file is read in the layout of the version that wrote it', () => {
  const lines = new Set<string>()
  /** Notes what was stored at first, and what is since later versions. */
  const tell = (what: string, whose: string, newest: number, held: (version: number) => string) => {
    const all = Array.from({ length: newest }, (_, i) => held(i + 1))
    const later = all.flatMap((one, i) =>
      i === 0 || one === all[i - 1] ? [] : `${whose} ${i + 1}: ${one}`,
    )
    if (later.length > 0) lines.add([`${what}: ${all[0]}`, ...later].join(', '))
  }
  const figures = Array.from({ length: formatVersion }, (_, i) => figureIn(i + 1))
  for (const name of figures[formatVersion - 1].keys())
    tell(name, 'figure', formatVersion, v => figures[v - 1].get(name) ?? 'nothing')

  for (const type of classRegistry.values() as Iterable<ClassOf<COb>>) {
    const { all, version } = recordOf(new type(new CListeObjets()))
    let own = type
    for (const field of all.toReversed()) {
      while (!Object.hasOwn(own, 'record') || !own.record().includes(field))
        own = Object.getPrototypeOf(own)
      const what = `${own.className} ${field.name || '(what moves with it)'}`
      tell(what, 'class', version, v => fieldIn(type, field, formatVersion, v))
      tell(what, 'figure', formatVersion, v => fieldIn(type, field, v))
    }
  }
  expect([...lines].sort().join('\n')).toMatchSnapshot()
})
