import type { ObjectDirective } from 'vue'

/** Drawings that were shown before; those that were shown twice have a template. */
const drawings = new Map<string, HTMLTemplateElement | null>()

function draw(place: HTMLElement, markup: string): void {
  let template = drawings.get(markup)
  if (template === undefined) {
    drawings.set(markup, null)
    place.innerHTML = markup
    return
  }
  if (!template) {
    template = document.createElement('template')
    template.innerHTML = markup
    drawings.set(markup, template)
  }
  place.replaceChildren(document.importNode(template.content, true))
}

/**
 * Fills an element with a drawing from our files. Most are shown once, but some again and again, and a copy costs a cheap
 * phone much less than reading the markup.
 */
export const vDrawing: ObjectDirective<HTMLElement, string> = {
  created: (place, { value }) => draw(place, value),
  updated(place, { value, oldValue }) {
    if (value !== oldValue) draw(place, value)
  },
}
