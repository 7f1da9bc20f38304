import { noAnswer } from './http'
import { fetchWhileItComes } from './steadyFetch'
import { isTimeout, withinTime } from './timeLimit'

const cameWithPage = new Set([...document.querySelectorAll<HTMLLinkElement & HTMLScriptElement>('link[rel=stylesheet], script[src]')].map(({ href, src }) => href || src))

let isOutdated = false
/** The server has a newer version of the app, and no longer all files of this one. */
export const isAppOutdated = (): boolean => isOutdated

/** What `read` takes from a file of the built app. */
export async function fetchOwnFile<Content>(href: string, read: (file: Response) => Promise<Content>): Promise<Content> {
  try {
    const answer = await fetchWhileItComes(href)
    if (answer.status === 404) isOutdated = true
    if (!answer.ok) throw new Error(`${href} answered ${answer.status}`)
    return await read(answer)
  }
  catch (error) {
    throw noAnswer(error)
  }
}

/** A slow line has this long for one part of the program. */
const LIMIT = 15_000

export async function partInTime<Part>(coming: Promise<Part>): Promise<Part> {
  try {
    return await withinTime(LIMIT, coming)
  }
  catch (error) {
    throw isTimeout(error) ? noAnswer(error) : error
  }
}

/** Everybody who needs a file gets the same one. Whoever joins a request that had hung for a while has it tried once more, as the line may be back. */
export function shareFiles<File>(fetchFile: (href: string) => Promise<File>): (href: string) => Promise<File> {
  const files = new Map<string, Promise<File>>()
  function ask(href: string): Promise<File> {
    const known = files.get(href)
    if (known) return known
    const coming = fetchFile(href)
    files.set(href, coming)
    coming.catch(() => files.delete(href))
    return coming
  }
  return href => files.has(href) ? ask(href).catch(() => ask(href)) : ask(href)
}

const styles = new Map<string, HTMLStyleElement>()

/**
 * Styles stand in the order in which they are named, also where one of them came only later: what a page says about a widget comes
 * after the widget's own. Safari never asks again for those of a link that has hung.
 */
async function addStyles(href: string): Promise<void> {
  const place = styles.get(href) ?? document.head.appendChild(document.createElement('style'))
  styles.set(href, place)
  place.textContent = await fetchOwnFile(href, file => file.text())
}

const bringFile = shareFiles(async (href) => {
  if (!cameWithPage.has(href)) await (href.endsWith('.css') ? addStyles(href) : fetchOwnFile(href, file => file.arrayBuffer()))
})

/**
 * Stands behind every `import()` of the built app (scripts/parts.ts).
 *
 * A module that couldn't be fetched once is refused by the browser until the whole app is loaded anew. So its files are fetched
 * like data first, which can be tried again; the browser then takes the modules from its cache.
 */
export async function openPart<Part>(importPart: () => Promise<Part>, names: string[] = []): Promise<Part> {
  await Promise.all(names.map(name => bringFile(new URL(name, document.baseURI).href)))
  return importPart()
}
