import { expect, test } from 'vitest'
import { BinaryInputStream, BinaryOutputStream } from './stream'

function written(write: (stream: BinaryOutputStream) => void): Uint8Array {
  const stream = new BinaryOutputStream()
  write(stream)
  return stream.ba
}

test('numbers and texts are these bytes, and read back', () => {
  const rows: [
    (s: BinaryOutputStream) => void,
    string,
    (s: BinaryInputStream) => unknown,
    unknown,
  ][] = [
    [s => s.writeInt(-1), 'ffffffff', s => s.readInt(), -1],
    [s => s.writeInt(2 ** 31 - 1), '7fffffff', s => s.readInt(), 2 ** 31 - 1],
    [s => s.writeInt(2 ** 32 - 1), 'ffffffff', s => s.readInt(), -1],
    [s => s.writeShortInt(-1), 'ffff', s => s.readShortInt(), 65535],
    [s => s.writeByte(2), '02', s => s.readBoolean(), false],
    [s => s.writeDouble(-0), '0000000000000000', s => s.readDouble(), 0],
    [s => s.writeFloat(0.1), '3dcccccd', s => s.readFloat(), Math.fround(0.1)],
    [s => s.writeUTF('a\r\nb\r\n'), '0004610a620a', s => s.readUTF(), 'a\nb\n'],
    [s => s.writeUTF('é€'), '0005c3a9e282ac', s => s.readUTF(), 'é€'],
    [s => s.writeUTF('𝄞'), '0006eda0b4edb49e', s => s.readUTF(), '𝄞'],
    [s => s.writeUTF('\ufeffa'), '0004efbbbf61', s => s.readUTF(), 'a'],
  ]
  for (const [write, hex, read, value] of rows) {
    const bytes = written(write)
    expect(Buffer.from(bytes).toString('hex')).toBe(hex)
    expect(read(new BinaryInputStream(bytes))).toBe(value)
  }
})

test('what has no place in the format is refused, and nothing of it written', () => {
  const rows: [(s: BinaryOutputStream) => void, string][] = [
    [s => s.writeInt(-2), 'encodeInt::overflow'],
    [s => s.writeInt(2 ** 32), 'encodeInt::overflow'],
    [s => s.writeUTF('€'.repeat(21_846)), 'encodeInt::overflow'],
    [s => s.writeDouble(Number.NaN), 'encodeFloat::NaN'],
    [s => s.writeFloat(1e39), 'encodeFloat::float overflow'],
    [s => s.writeFloat(1e-50), 'encodeFloat::float underflow'],
  ]
  for (const [write, message] of rows) {
    const stream = new BinaryOutputStream()
    expect(() => write(stream)).toThrow(message)
    expect(stream.ba).toHaveLength(0)
  }
})

test('lengths beyond the end fail before anything is made for them', () => {
  const huge = written(s => s.writeInt(2 ** 31 - 1))
  expect(() => new BinaryInputStream(huge).readBufferedImage()).toThrow('Erreur de flux')
  expect(() => new BinaryInputStream(huge).readUTF()).toThrow('Erreur de flux')
  expect(() => new BinaryInputStream([]).readByte()).toThrow('Erreur de flux')
})
