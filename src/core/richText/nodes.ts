/*
 * Parses markup into a document apart from the page and builds Vue nodes from what the lists
 * allow. Each element meets one of three fates: a silent one vanishes with its contents, a shown
 * one is rebuilt with its permitted attributes, and another one gives way to its children.
 */
import { h, type VNodeChild } from 'vue'
import { ExternalOpener } from '../external/opener'

const words = (text: string) => new Set(text.split(' '))

const shown = words('a abbr b big blockquote br caption center cite code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins li mark ol p pre q rp rt ruby s section small span strong sub sup table tbody td tfoot th thead tr u ul')
/** What stands in these is no text for people. */
const silent = words('head iframe math noscript object script select style svg template textarea title')

const looks = ['class', 'style']
const attributes: Record<string, string[]> = {
  img: ['src', 'alt', 'width', 'height'],
  td: ['colspan', 'rowspan'],
  th: ['colspan', 'rowspan'],
  ol: ['start'],
}

function hasProtocol(address: string, allowed: RegExp): boolean {
  try {
    // The base lets relative addresses through: "/a.png" becomes an https address, while
    // "javascript:x" keeps its own protocol and fails. The pattern sees the address as the URL
    // parser reads it, without line breaks inside.
    return allowed.test(new URL(address, 'https://app.invalid').href)
  }
  catch {
    return false
  }
}

/** Opens inside the app, which the browser would leave otherwise. */
const link = (href: string) => ({
  href,
  onClick(event: Event) {
    event.preventDefault()
    void ExternalOpener.openWebview(href)
  },
})

function propsOf(element: Element): Record<string, unknown> {
  const names = [...looks, ...attributes[element.localName] ?? []].filter(name => element.hasAttribute(name))
  const props: Record<string, unknown> = Object.fromEntries(names.map(name => [name, element.getAttribute(name)]))
  if (element.localName === 'img') {
    props.alt ??= ''
    if (!hasProtocol(String(props.src), /^(?:https?:|data:image\/)/)) delete props.src
  }
  const href = element.localName === 'a' && element.getAttribute('href')?.trim()
  // A link has to name http or https itself. A relative one stays as an element, but without href
  // and click handler.
  return href && /^https?:\/\//i.test(href) ? { ...props, ...link(href) } : props
}

function nodeOf(node: Node): VNodeChild {
  if (node.nodeType === Node.TEXT_NODE) return node.textContent
  if (node.nodeType !== Node.ELEMENT_NODE) return null
  const element = node as Element
  if (silent.has(element.localName)) return null
  const children = [...element.childNodes].map(nodeOf)
  // Children of an unlisted element go up as a nested array, so the text in a form survives
  // without the form.
  return shown.has(element.localName) ? h(element.localName, propsOf(element), children) : children
}

/** Builds anew what may be shown of a markup; nothing of it reaches the page by itself. */
export function richTextNodes(markup: string): VNodeChild[] {
  return [...new DOMParser().parseFromString(markup, 'text/html').body.childNodes].map(nodeOf)
}
