import { posterExportSize } from '@/core/poster/media'
import { awaitPosterStep } from '@/core/poster/steps'
import type { Cancellable } from '@/core/step/awaitStep'
import { createCanvas } from '@/platform/canvas'
import { getWindowInfo } from '@/platform/device'
import { removeFile } from '@/platform/files'
import { getImageInfo, loadImage } from '@/platform/images'

const WIDTH = 250
/** As wide as a phone's screen in the units in which the mark is measured. */
const DESIGN = 750

/** A copy of the image with a faint mark in its upper right corner, by which we recognise who posted it. */
export async function drawMarkedImage(address: string, mark: string, token: Cancellable): Promise<string> {
  const { path, width, height } = await awaitPosterStep(() => getImageInfo(address), token)
  if (!width || !height) throw new Error('无效图片尺寸')
  const sheetHeight = Math.round(height / width * WIDTH)
  const { context, toFile } = createCanvas(WIDTH, sheetHeight, posterExportSize(WIDTH, sheetHeight))
  context.drawImage(await awaitPosterStep(() => loadImage(path), token), 0, 0, WIDTH, sheetHeight)
  if (path !== address) removeFile(path)

  const unit = getWindowInfo().windowWidth / DESIGN * WIDTH / width
  context.fillStyle = 'rgba(255,255,255,0.1)'
  context.font = `${24 * unit}px sans-serif`
  context.textAlign = 'right'
  context.fillText(mark, WIDTH - 32 * unit, 64 * unit)
  return awaitPosterStep(toFile, token)
}
