import { publicPlatformHost } from '@/core/config/settings'

const WEB_ADDRESS = /^https?:\/\/([^\s/?#]+)(?:[/?#]\S*)?$/i

/** Articles are written there, not read. */
function isPublishingPage({ hostname, port, pathname }: URL, host: string): boolean {
  return hostname === host && ['', '80', '443'].includes(port) && /^\/cgi-bin\/appmsgpublish(?:\/|$)/i.test(pathname)
}

/** The address to show, from the page's query as it came; an empty text when it is none that may be shown. */
export function readWebAddress(pageUrl: unknown, blockedHost = publicPlatformHost): string {
  const text = typeof pageUrl === 'string' ? pageUrl.trim() : ''
  try {
    const address = /^https?:\/\//i.test(text) ? text : decodeURIComponent(text)
    return WEB_ADDRESS.test(address) && !isPublishingPage(new URL(address), blockedHost) ? address : ''
  }
  catch {
    return ''
  }
}

/** For the log, which must not learn more of the address. */
export function hostOf(address: string): string {
  const host = WEB_ADDRESS.exec(address)?.[1] ?? ''
  return /^[a-z\d.-]+$/i.test(host) ? host : '(unknown)'
}
