import type { ObjectDirective } from 'vue'

const drawings = new Map<string, HTMLTemplateElement>()

function copyOf(markup: string): Node {
  let drawing = drawings.get(markup)
  if (!drawing) {
    drawing = document.createElement('template')
    drawing.innerHTML = markup
    drawings.set(markup, drawing)
  }
  return document.importNode(drawing.content, true)
}

/**
 * Fills an element with a drawing from our files. Screens show the same ones again and again, and a copy costs a cheap
 * phone much less than reading the markup.
 */
export const vDrawing: ObjectDirective<HTMLElement, string> = {
  created: (place, { value }) => place.append(copyOf(value)),
  updated(place, { value, oldValue }) {
    if (value !== oldValue) place.replaceChildren(copyOf(value))
  },
}
