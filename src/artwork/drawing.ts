import type { ObjectDirective } from 'vue'
import { whenIdle } from '@/platform/idle'

const drawings = new Map<string, HTMLTemplateElement>()
/** Drawings that have arrived with the code of their pages, and may be shown soon. */
const unread: string[] = []
const AT_ONCE = 4

function read(markup: string): HTMLTemplateElement {
  const known = drawings.get(markup)
  if (known) return known
  const drawing = document.createElement('template')
  drawing.innerHTML = markup
  drawings.set(markup, drawing)
  return drawing
}

function readSome(): void {
  unread.splice(0, AT_ONCE).forEach(read)
  if (unread.length) whenIdle(readSome)
}

/**
 * Stands behind every drawing that the built app imports (scripts/drawings.ts). Reading the markup costs a cheap phone much more
 * than a copy, so it's done ahead, whenever nothing else is to do.
 */
export function readAhead(markup: string): string {
  if (!unread.length) whenIdle(readSome)
  unread.push(markup)
  return markup
}

const copyOf = (markup: string): Node => document.importNode(read(markup).content, true)

/** Fills an element with a drawing from our files. */
export const vDrawing: ObjectDirective<HTMLElement, string> = {
  created: (place, { value }) => place.append(copyOf(value)),
  updated(place, { value, oldValue }) {
    if (value !== oldValue) place.replaceChildren(copyOf(value))
  },
}
