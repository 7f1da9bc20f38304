import type { EbookClip, EbookPageAnswer } from './answers'
import { unscrambleRegionCoordinate } from './regionScheme'

/** Where a page can be tapped, in pixels of the screen from the picture's corner. */
export interface EbookRegion { x1: number, x2: number, y1: number, y2: number, width: number, height: number, pcno: number }

export interface EbookPage {
  pageNo: number
  image: string
  /** Of the picture as it is shown. */
  height: number
  clips: EbookClip[]
  regions: EbookRegion[]
}

export function buildEbookPage(pageNo: number, answer: EbookPageAnswer, viewportWidth: number): EbookPage {
  const { pageWidth, pageHeight, pc, rs, rs_num } = answer
  if (!(viewportWidth > 0 && pageWidth > 0 && pageHeight > 0)) throw new Error('课本页尺寸无效')
  const scale = pageWidth / viewportWidth
  const shown = (coordinate: number) => unscrambleRegionCoordinate(coordinate, rs_num) / scale

  const regions = (rs ?? []).map((region) => {
    const [x1, x2, y1, y2] = [shown(region.x1), shown(region.x2), shown(region.y1), shown(region.y2)]
    return { ...region, pcno: Number(region.pcno), x1, x2, y1, y2, width: x2 - x1, height: y2 - y1 }
  })
  return { pageNo, image: answer.pageImgUrl, height: viewportWidth * pageHeight / pageWidth, clips: pc ?? [], regions }
}

/** The region under a finger. Where some overlap, the first one counts. */
export function regionAt({ regions }: EbookPage, x: number, y: number): number {
  const [column, line] = [Math.trunc(x), Math.trunc(y)]
  return regions.findIndex(({ x1, x2, y1, y2 }) =>
    Math.trunc(x1) <= column && column <= Math.trunc(x2) && Math.trunc(y1) <= line && line <= Math.trunc(y2))
}

/** The region of the next clip that can be read on with: from `first` on, with a sound of the text itself, and a place on the page. */
export function nextRegion({ clips, regions }: EbookPage, first: number): number {
  for (let clip = Math.max(0, first); clip < clips.length; clip++) {
    const address = clips[clip]!.zurl
    if (!address || /err|tips/.test(address)) continue
    const region = regions.findIndex(({ pcno }) => pcno === clip)
    if (region >= 0) return region
  }
  return -1
}
