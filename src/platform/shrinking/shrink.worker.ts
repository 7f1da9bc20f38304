const LONGEST_SIDE = 2048
const LARGEST = 1_000_000
/** Small writing stays readable down to the last one. */
const QUALITIES = [.82, .65, .5]

async function shrink(picture: Blob): Promise<Blob> {
  const decoded = await createImageBitmap(picture)
  const scale = Math.min(1, LONGEST_SIDE / Math.max(decoded.width, decoded.height))
  const sheet = new OffscreenCanvas(Math.round(decoded.width * scale), Math.round(decoded.height * scale))
  const context = sheet.getContext('2d')!
  // JPEG knows no transparency; without this it would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, sheet.width, sheet.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(decoded, 0, 0, sheet.width, sheet.height)
  // Decoded, a photo takes 48 MB: it mustn't wait for the next clearing up.
  decoded.close()

  let smaller = picture
  for (const quality of QUALITIES) {
    smaller = await sheet.convertToBlob({ type: 'image/jpeg', quality })
    if (smaller.size < LARGEST) break
  }
  return smaller
}

self.onmessage = async ({ data, ports }: MessageEvent<Blob>) => {
  ports[0]!.postMessage(await shrink(data).catch(() => null))
}
