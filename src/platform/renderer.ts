/*
 * Builds a Vue renderer for the page that changes two things on their way into the DOM: `rpx`
 * lengths in inline styles become `calc()` expressions, and texts pass through `withBreaks` where
 * `needsBreaks` asks for it. Apps have to come from `createApp` here to get either, and `mountApp`
 * then puts them into `#app`.
 */
import { createRenderer, nodeOps, patchProp, type App, type Component } from 'vue'
import { needsBreaks, withBreaks } from './lineBreaks'

/**
 * `-1.5rpx` becomes `calc(-1.5 * var(--rpx))`; the `\b` leaves longer words such as `2rpxs` alone.
 */
const UNIT = /(-?(?:\d+\.?\d*|\.\d+))rpx\b/g

const toCss = (value: unknown): unknown =>
  typeof value === 'string' && value.includes('rpx') ? value.replace(UNIT, 'calc($1 * var(--rpx))') : value

/** Inline styles may be written in design units too, as in the stylesheets. */
function convertStyle(style: unknown): unknown {
  if (typeof style !== 'object' || style === null) return toCss(style)
  return Object.fromEntries(Object.entries(style).map(([name, value]) => [name, toCss(value)]))
}

const { createText, setText, setElementText, insertStaticContent } = nodeOps
const textOps: Partial<typeof nodeOps> = needsBreaks()
  ? {
      createText: text => createText(withBreaks(text)),
      setText: (node, text) => setText(node, withBreaks(text)),
      setElementText: (element, text) => setElementText(element, withBreaks(text)),
      insertStaticContent: (content, ...place) => insertStaticContent!(withBreaks(content), ...place),
    }
  : {}

const renderer = createRenderer<Node, Element>({
  ...nodeOps,
  ...textOps,
  patchProp(element, name, previous, next, namespace, parent) {
    // Both sides are converted, so that Vue compares old and new styles in the same form.
    if (name === 'style') patchProp(element, name, convertStyle(previous), convertStyle(next), namespace, parent)
    else patchProp(element, name, previous, next, namespace, parent)
  },
})

export function createApp(root: Component): App<Element> {
  return renderer.createApp(root)
}

export function mountApp(app: App<Element>): void {
  const container = document.querySelector('#app')!
  // A renderer made by `createRenderer` doesn't empty its container when it mounts.
  container.textContent = ''
  app.mount(container)
}
