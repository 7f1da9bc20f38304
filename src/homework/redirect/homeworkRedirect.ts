import { shallowRef } from 'vue'
import { navigate } from '@/core/router/router'
import { decodeQuery } from '@/core/router/url'
import type { PageQuery } from '@/platform/query'

interface Redirect {
  /** The page that does the work, for homework as for everything else. */
  target: string
  /** By this value it knows that it serves a homework. */
  contextKey: 'practice_context' | 'report_context'
  title: string
}

const literacy = (page: string) => `/pkgLiteracy/pages/${page}/index`

/** Where the homework's own addresses lead. */
export const homeworkRedirects: Record<string, Redirect> = {
  'pkgHomework/pages/wordWinterRead/index': { target: literacy('wordRead'), contextKey: 'practice_context', title: '字词跟读' },
  'pkgHomework/pages/wordWinterReadScore/index': { target: literacy('wordReadScore'), contextKey: 'report_context', title: '字词跟读' },
  'pkgHomework/pages/wordXxlHomeworkScore/index': { target: literacy('wordXxlScore'), contextKey: 'report_context', title: '汉字消消乐' },
}

/** Some links carry the word group inside the record's id. */
function splitRecordId(query: PageQuery): PageQuery {
  const [, recordId, groupId] = /^([^?]+)\?group_id=(.*)$/.exec(decodeQuery(query).record_id ?? '') ?? []
  if (!recordId) return query
  return { ...query, record_id: encodeURIComponent(recordId), group_id: query.group_id ?? encodeURIComponent(groupId!) }
}

/** The values go on as they came: they are encoded already. */
function buildHomeworkRedirect({ target, contextKey }: Redirect, query: PageQuery): string {
  const values = Object.entries(query).filter(([name]) => name !== contextKey).map(([name, value]) => `&${encodeURIComponent(name)}=${value ?? ''}`)
  return `${target}?${contextKey}=homework${values.join('')}`
}

export function createHomeworkRedirect(redirect: Redirect, route: string) {
  const failure = shallowRef('')
  let query: PageQuery = {}
  let isVisible = false
  let isLeading = false

  async function lead(): Promise<void> {
    if (isLeading) return
    isLeading = true
    failure.value = ''
    const { status } = await navigate('redirectTo', { url: buildHomeworkRedirect(redirect, splitRecordId(query)) })
    isLeading = false
    if (status === 'failed' && isVisible) failure.value = '页面打开失败，点击重试'
  }

  return {
    failure,
    load: (values: PageQuery): void => { query = values },
    show(): void {
      isVisible = true
      void lead()
    },
    hide: (): void => { isVisible = false },
    lead,
    /** A shared card comes through here again. */
    share: () => ({ title: redirect.title, path: `/${route}`, params: decodeQuery(query) }),
  }
}
