import { appendQuery, type QueryValues, resolveRoute } from '../router/url'

/** Who shares, and how they came into the app. */
const ShareParamKeys: readonly string[] = ['puid', 'outm', 'adfn', 'isShowSplashAd']

export interface PageShare {
  title: string
  /** Page path with its query and a leading slash. */
  path: string
  imageUrl?: string
}

export interface Sharer {
  puid: string
  outm?: string
  adfn?: string
  /** Came by a partner's channel. */
  isPartnerChannel: boolean
}

export const dropNullish = (values: QueryValues = {}): QueryValues =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null && value !== undefined))

export const withoutShareParams = (values: QueryValues): QueryValues =>
  Object.fromEntries(Object.entries(values).filter(([name]) => !ShareParamKeys.includes(name)))

function decode(text: string): string {
  try {
    return decodeURIComponent(text.replaceAll('+', ' '))
  }
  catch {
    return text
  }
}

export function parseSharePath(path: string): { pathname: string, params: QueryValues } {
  const [pathname = '', ...rest] = path.split('?')
  const pairs = rest.join('?').split('&').filter(Boolean).map((item) => {
    const [name = '', ...value] = item.split('=')
    return [decode(name), decode(value.join('='))]
  })
  return { pathname, params: withoutShareParams(Object.fromEntries(pairs)) }
}

/** Puts the sharer's marks on everything that leaves the app. */
export class ShareParams {
  constructor(private sharer: () => Sharer) {}

  /** Marks that `extra` brings along belong to an earlier sharer and are left out. */
  buildCommonParams(extra: QueryValues = {}): QueryValues {
    const { puid, outm, adfn, isPartnerChannel } = this.sharer()
    return {
      ...withoutShareParams(dropNullish(extra)),
      puid,
      ...(outm && { outm }),
      ...(adfn && { adfn }),
      ...(isPartnerChannel && { isShowSplashAd: false }),
    }
  }

  buildCommonQuery(extra: QueryValues = {}): string {
    return appendQuery('', this.buildCommonParams(extra)).slice(1)
  }

  buildPageShare(share: PageShare, extra: QueryValues = {}): PageShare {
    const { pathname, params } = parseSharePath(share.path)
    return { ...share, path: appendQuery(resolveRoute(pathname), this.buildCommonParams({ ...params, ...dropNullish(extra) })) }
  }
}
