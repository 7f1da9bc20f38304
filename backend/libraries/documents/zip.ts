/*
 * Builds a ZIP archive in memory: the deflated files, each behind its header, then the list of
 * them all, then the end record that tells where the list begins.
 */
import { promisify } from 'node:util'
import { crc32, deflateRaw } from 'node:zlib'

export interface PackedFile { name: string, bytes: Uint8Array }

const VERSION = 20
const NAMES_ARE_UTF8 = 0x800
const DEFLATED = 8
/** 1 September 2026. Packed again, the same files make the same pack. */
const DAY = (2026 - 1980) << 9 | 9 << 5 | 1

/**
 * Little-endian, as ZIP wants it. A value too large for its bytes throws instead of being cut off.
 */
const fields = (...values: [value: number, bytes: 2 | 4][]) => Buffer.concat(values.map(([value, bytes]) => {
  const field = Buffer.alloc(bytes)
  field.writeUIntLE(value, 0, bytes)
  return field
}))

export async function zip(files: PackedFile[]): Promise<Buffer> {
  const contents = await Promise.all(files.map(({ bytes }) => promisify(deflateRaw)(bytes)))
  let place = 0
  const packed = files.map(({ name, bytes }, index) => {
    const title = Buffer.from(name)
    const content = contents[index]!
    // A file's header and its line in the list share these 26 bytes, so they can't disagree. The
    // checksum is that of the bytes before deflating.
    const about = fields([VERSION, 2], [NAMES_ARE_UTF8, 2], [DEFLATED, 2], [0, 2], [DAY, 2], [crc32(bytes), 4], [content.length, 4], [bytes.length, 4], [title.length, 2], [0, 2])
    const entry = Buffer.concat([fields([0x04034B50, 4]), about, title, content])
    const listed = Buffer.concat([fields([0x02014B50, 4], [VERSION, 2]), about, fields([0, 2], [0, 2], [0, 2], [0, 4], [place, 4]), title])
    // Only now, since `listed` needs the place where its entry begins.
    place += entry.length
    return { entry, listed }
  })
  const list = Buffer.concat(packed.map(({ listed }) => listed))
  const end = fields([0x06054B50, 4], [0, 2], [0, 2], [files.length, 2], [files.length, 2], [list.length, 4], [place, 4], [0, 2])
  return Buffer.concat([...packed.map(({ entry }) => entry), list, end])
}
