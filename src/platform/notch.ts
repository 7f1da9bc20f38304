const PHONE_ON_ITS_SIDE = '(orientation: landscape) and (max-height: 599px)'

/** Upright, pages draw behind a phone's bars. On its side the notch stands beside them: the browser then keeps everything clear of it. */
export function keepClearOfNotch(): void {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')!
  const lying = matchMedia(PHONE_ON_ITS_SIDE)
  const fit = () => {
    viewport.content = viewport.content.replace(/viewport-fit=\w+/, `viewport-fit=${lying.matches ? 'auto' : 'cover'}`)
  }
  lying.addEventListener('change', fit)
  fit()
}
