import { decodeQuery, type QueryValues } from '../router/url'
import { type PageShare, type ShareParams, withoutShareParams } from './params'

/** What a page offers to share. */
export interface PageShareSpec {
  title: string
  /** Without a path the current page itself is shared, with its query. */
  path?: string
  params?: QueryValues
  imageUrl?: string
}

interface OpenPage { route: string, query: QueryValues }

export class ShareBuilder {
  constructor(private params: Pick<ShareParams, 'buildPageShare' | 'buildCommonQuery'>, private currentPage: () => OpenPage | undefined) {}

  buildShare({ title, path, params, imageUrl }: PageShareSpec): PageShare {
    if (path) return this.params.buildPageShare({ title, path, imageUrl }, params)
    const page = this.currentPage()
    if (!page?.route) throw new Error('当前页面路由不可用')
    return this.params.buildPageShare({ title, path: page.route, imageUrl }, { ...decodeQuery(page.query), ...params })
  }

  /** For a copied link to the page. */
  buildCopyUrl(spec: PageShareSpec): { title: string, query: string } {
    const { title, path } = this.buildShare(spec)
    return { title, query: path.split('?')[1] ?? '' }
  }

  /** For the timeline, which opens the current page whatever path the share names. */
  buildTimeline({ title, imageUrl, params }: PageShareSpec): { title: string, imageUrl?: string, query: string } {
    const own = withoutShareParams(decodeQuery(this.currentPage()?.query))
    return { title, imageUrl, query: this.params.buildCommonQuery({ ...own, ...params }) }
  }
}
