/**
 * Without a network a picture may be missing. One that only decorates leaves its place empty then (parts.css) in place of the
 * browser's torn frame, and all of them come as soon as they can.
 */
export function watchPictures(): void {
  const isPicture = (target: EventTarget | null) => target instanceof HTMLImageElement
  document.addEventListener('error', ({ target }) => isPicture(target) && target.toggleAttribute('data-missing', true), true)
  document.addEventListener('load', ({ target }) => isPicture(target) && target.removeAttribute('data-missing'), true)
  addEventListener('online', () => {
    for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-missing]')) picture.src = picture.src // eslint-disable-line no-self-assign
  })
}
