const inMarkup = (text: string) => text.replace(/[&<>]/g, character => `&#${character.charCodeAt(0)};`)

/** Short words don't get larger than those of a sentence. */
const SHORTEST = 10

/** What a picture says, drawn to stand in its place. */
function drawWords(words: string, colour: string): string {
  const width = 16 * Math.max(SHORTEST, words.length + 1)
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="32" viewBox="0 0 ${width} 32">`
    + `<text x="50%" y="22" font-family="sans-serif" font-size="16" text-anchor="middle" fill="${colour}">${inMarkup(words)}</text></svg>`
  return `data:image/svg+xml,${encodeURIComponent(drawing)}`
}

/**
 * A picture may be missing, and nobody should see the browser's torn frame. One that only decorates leaves its place empty
 * then (parts.css), any other shows its words. All of them come as soon as the network is back.
 */
export function watchPictures(): void {
  const isPicture = (target: EventTarget | null) => target instanceof HTMLImageElement

  document.addEventListener('error', ({ target }) => {
    if (!isPicture(target) || target.src.startsWith('data:')) return
    target.dataset.missing = target.src
    if (target.alt) target.src = drawWords(target.alt, getComputedStyle(target).color)
  }, true)

  document.addEventListener('load', (event) => {
    const { target } = event
    if (!isPicture(target) || target.dataset.missing === undefined) return
    // The page still waits for the picture itself.
    if (target.src.startsWith('data:')) event.stopPropagation()
    else delete target.dataset.missing
  }, true)

  addEventListener('online', () => {
    for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-missing]')) picture.src = picture.dataset.missing!
  })
}
