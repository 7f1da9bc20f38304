import { promisify } from 'node:util'
import { crc32, deflate } from 'node:zlib'
import { type RenderedImage, renderAsync } from '@resvg/resvg-js'
import type { BlobStore, StoredFile } from '../../blobs.ts'
import { font } from '../documents/drawing.ts'
import { keep } from './kept.ts'

/** Sharp on the phones that pupils have, and still decoded in a moment. */
export const PICTURE_WIDTH = 1200

const options = { font, fitTo: { mode: 'width' as const, value: PICTURE_WIDTH } }

const MOST_COLOURS = 256

function chunk(name: string, data: Uint8Array): Buffer {
  const bytes = Buffer.alloc(data.length + 12)
  bytes.writeUInt32BE(data.length)
  bytes.write(name, 4, 'latin1')
  bytes.set(data, 8)
  bytes.writeUInt32BE(crc32(bytes.subarray(4, -4)), data.length + 8)
  return bytes
}

/** Sixteen steps of red, green and blue. */
const binAt = (pixels: Uint8Array, pixel: number) => pixels[pixel]! >> 4 << 8 | pixels[pixel + 1]! >> 4 << 4 | pixels[pixel + 2]! >> 4

const distance = (one: number, other: number) => [8, 4, 0].reduce((sum, shift) => sum + ((one >> shift & 15) - (other >> shift & 15)) ** 2, 0)

/** The colours that are seen most, and for every other one the most similar of them. */
function paletteOf(pixels: Uint8Array): { palette: number[], places: Uint8Array } {
  const counts = new Uint32Array(1 << 12)
  const sums = new Float64Array(3 << 12)
  for (let pixel = 0; pixel < pixels.length; pixel += 4) {
    const bin = binAt(pixels, pixel)
    counts[bin]!++
    for (let part = 0; part < 3; part++) sums[bin * 3 + part]! += pixels[pixel + part]!
  }
  const bins = [...counts.keys()].filter(bin => counts[bin]).sort((one, other) => counts[other]! - counts[one]!)
  const kept = bins.slice(0, MOST_COLOURS)
  const places = new Uint8Array(1 << 12)
  kept.forEach((bin, place) => places[bin] = place)
  for (const bin of bins.slice(MOST_COLOURS)) places[bin] = places[kept.reduce((best, other) => distance(bin, other) < distance(bin, best) ? other : best)]!
  return { palette: kept.flatMap(bin => [0, 1, 2].map(part => Math.round(sums[bin * 3 + part]! / counts[bin]!))), places }
}

/** A PNG with a palette: printed pages have few colours, and so take a third of the room. */
async function asPalettePng({ pixels, width, height }: RenderedImage): Promise<Buffer> {
  const { palette, places } = paletteOf(pixels)
  const rows = Buffer.alloc(height * (width + 1))
  for (let y = 0, pixel = 0, out = 0; y < height; y++) {
    out++
    for (let x = 0; x < width; x++, pixel += 4) rows[out++] = places[binAt(pixels, pixel)]!
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width)
  head.writeUInt32BE(height, 4)
  head.set([8, 3, 0, 0, 0], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([signature, chunk('IHDR', head), chunk('PLTE', Uint8Array.from(palette)), chunk('IDAT', await promisify(deflate)(rows)), chunk('IEND', Buffer.alloc(0))])
}

const draw = async (svg: string) => asPalettePng(await renderAsync(svg, options))

/** Draws a page once; afterwards it lies among the kept files. */
export const drawnPicture = (blobs: BlobStore, svg: string): Promise<StoredFile> => keep(blobs, svg, 'image/png', () => draw(svg))
