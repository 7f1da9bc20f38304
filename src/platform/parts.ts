/** Files that are here, or on their way. */
const files = new Map<string, Promise<unknown>>()
for (const { href, src } of document.querySelectorAll<HTMLLinkElement & HTMLScriptElement>('link[rel=stylesheet], script[src]')) files.set(href || src, Promise.resolve())

async function fetchFile(href: string): Promise<unknown> {
  const answer = await fetch(href)
  if (!answer.ok) throw new Error(`${href} answered ${answer.status}`)
  await answer.arrayBuffer()
  return href.endsWith('.css') && applyStyles(href)
}

function applyStyles(href: string): Promise<unknown> {
  return new Promise((onload, onerror) => {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', crossOrigin: 'anonymous', href, onload, onerror }))
  })
}

/**
 * Stands behind every `import()` of the built app (scripts/parts.ts).
 *
 * A module that couldn't be fetched once is refused by the browser until the whole app is loaded anew. So its files are fetched
 * like data first, which can be tried again; the browser then takes the modules from its cache.
 */
export async function openPart<Part>(importPart: () => Promise<Part>, names: string[] = []): Promise<Part> {
  await Promise.all(names.map((name) => {
    const { href } = new URL(name, document.baseURI)
    const known = files.get(href)
    if (known) return known
    const coming = fetchFile(href)
    files.set(href, coming)
    coming.catch(() => files.delete(href))
    return coming
  }))
  return importPart()
}
