import { showToast } from '@/platform/dialogs'
import { writeClipboard } from '@/platform/clipboard'
import type { ApiClient } from '../api/client'
import { type QueryValues, resolveRoute } from '../router/url'
import { dropNullish, parseSharePath, type ShareParams } from './params'

/** Links that open a page of the app from any chat. */
export class MiniProgramLinks {
  constructor(private api: Pick<ApiClient, 'request'>, private params: Pick<ShareParams, 'buildCommonQuery'>, private linkPage: string) {}

  async buildMiniProgramLink(path: string, params: QueryValues = {}): Promise<string> {
    const { pathname, params: own } = parseSharePath(path)
    const { data } = await this.api.request('/api/product/gen/miniapp/url/scheme', {
      identifier: 'vxbl',
      path: resolveRoute(pathname),
      query: this.params.buildCommonQuery({ ...own, ...dropNullish(params) }),
    })
    return `${this.linkPage}?id=${data.id}`
  }
}

const ClipboardRuntime = {
  writeClipboard,
  showCopied: () => showToast({ title: '内容已复制' }),
}

interface StudentReport {
  path: string
  params?: QueryValues
  title: string
  /** What was done, such as "朗读"; may be empty. */
  behaviorLabel: string
  /** Whether the page that asked is still in view. */
  isActive?(): boolean
}

export class ReportLinkCopier {
  constructor(private links: Pick<MiniProgramLinks, 'buildMiniProgramLink'>, private clipboard = ClipboardRuntime) {}

  /** Copies an invitation to a practice. Returns its text, or an empty one when nobody waits for it any more. */
  async copyStudentReportLink({ path, params, title, behaviorLabel, isActive = () => true }: StudentReport): Promise<string> {
    const invite = async () => {
      const link = await this.links.buildMiniProgramLink(path, params)
      // Only a text that fails leaves the clipboard as it was.
      if (!isActive()) throw new Error('the page was left')
      return `分享一份练习给同学们${title && `【${title}】`}${behaviorLabel}，点击链接：${link}查看练习`
    }
    const text = invite()
    try {
      // Before anything is awaited: Safari copies only within the tap.
      await this.clipboard.writeClipboard(text)
    }
    catch (error) {
      if (!isActive()) return ''
      throw error
    }
    if (isActive()) this.clipboard.showCopied()
    return text
  }
}
