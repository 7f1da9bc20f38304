const IMAGE = /<img\b(?:[^>"']|"[^"]*"|'[^']*')*>/gi
// Whole attributes, so that "data-class" is never taken for "class", nor a word inside a value.
const ATTRIBUTE = /([^\s"'<>/=]+)(?:(\s*=\s*)("[^"]*"|'[^']*'|[^\s"'>]+))?/g

/** Changes an attribute of an image tag, or adds it right after the tag's name. */
function withAttribute(tag: string, name: string, change: (value: string) => string): string {
  let found = false
  const changed = tag.replace(ATTRIBUTE, (whole, own: string, equals = '=', value = '') => {
    if (found || own.toLowerCase() !== name) return whole
    found = true
    const quote = value.startsWith('\'') ? '\'' : '"'
    return own + equals + quote + change(value.replace(/^(["'])(.*)\1$/s, '$2')) + quote
  })
  return found ? changed : `${tag.slice(0, 4)} ${name}="${change('')}"${tag.slice(4)}`
}

/** Keeps the images of a text from outside within the width of the screen; `fullWidth` makes them fill it. */
export function fixRichTextImages(markup: string | null = '', fullWidth = false): string {
  const limit = fullWidth ? 'width:100%;max-width:100%;' : 'max-width:100%;'
  return (markup ?? '').replace(IMAGE, (tag) => {
    const named = withAttribute(tag, 'class', classes => ['img', ...classes.split(/\s+/).filter(name => name && name !== 'img')].join(' '))
    return withAttribute(named, 'style', style => style ? `${style};${limit}` : limit)
  })
}
