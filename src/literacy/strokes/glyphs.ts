import { type Fetcher, JsonFetcher } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'

/** How a character is written. Its coordinates run from 0 to 1024, upwards from -124 to 900. */
export interface GlyphData {
  /** Outline of each stroke, in the order of writing. */
  strokes: readonly string[]
  /** The line that the pen follows in each stroke, as pairs of x and y. */
  medians: readonly (readonly (readonly [number, number])[])[]
}

/** Side of the square that every character is drawn in, and how far its top lies above the line. */
export const GLYPH_SIZE = 1024
export const GLYPH_TOP = 900

const MOST_KEPT = 64

const isGlyph = (data: unknown): data is GlyphData => Array.isArray((data as GlyphData | null)?.strokes)

/** The characters of one page: canvases that show the same one share its data and the request for it. */
export class GlyphLoader {
  private cache = new Map<string, GlyphData>()
  private pending = new Map<string, Promise<GlyphData>>()

  constructor(private fetcher: Fetcher = JsonFetcher) {}

  get(character: string): Promise<GlyphData> {
    const known = this.cache.get(character)
    if (known) return Promise.resolve(known)
    const running = this.pending.get(character)
    if (running) return running
    const request = this.fetch(character).finally(() => this.pending.delete(character))
    this.pending.set(character, request)
    return request
  }

  private async fetch(character: string): Promise<GlyphData> {
    const address = `${urlBases.static}/qz-config/vxbl/words/fontdata/${encodeURIComponent(character)}.json`
    const { statusCode, data } = await this.fetcher.get(address)
    if (statusCode !== 200 || !isGlyph(data)) throw new Error('加载字体失败，请重新进入')
    if (this.cache.size >= MOST_KEPT) this.cache.delete(this.cache.keys().next().value!)
    this.cache.set(character, data)
    return data
  }
}
