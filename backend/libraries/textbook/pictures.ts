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

/** A PNG with a palette: printed pages have few colours, and so take a third of the room. */
async function asPalettePng({ pixels, width, height }: RenderedImage): Promise<Buffer | undefined> {
  const places = new Int16Array(1 << 12).fill(-1)
  const palette: number[] = []
  const rows = Buffer.alloc(height * (width + 1))
  for (let y = 0, pixel = 0, out = 0; y < height; y++) {
    out++
    for (let x = 0; x < width; x++, pixel += 4) {
      const colour = pixels[pixel]! >> 4 << 8 | pixels[pixel + 1]! >> 4 << 4 | pixels[pixel + 2]! >> 4
      if (places[colour]! < 0) {
        places[colour] = palette.length / 3
        palette.push(pixels[pixel]!, pixels[pixel + 1]!, pixels[pixel + 2]!)
        if (palette.length > MOST_COLOURS * 3) return
      }
      rows[out++] = places[colour]!
    }
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width)
  head.writeUInt32BE(height, 4)
  head.set([8, 3, 0, 0, 0], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([signature, chunk('IHDR', head), chunk('PLTE', Uint8Array.from(palette)), chunk('IDAT', await promisify(deflate)(rows)), chunk('IEND', Buffer.alloc(0))])
}

async function draw(svg: string): Promise<Uint8Array> {
  const image = await renderAsync(svg, options)
  return await asPalettePng(image) ?? image.asPng()
}

/** Draws a page once; afterwards it lies among the kept files. */
export const drawnPicture = (blobs: BlobStore, svg: string): Promise<StoredFile> => keep(blobs, svg, 'image/png', () => draw(svg))
