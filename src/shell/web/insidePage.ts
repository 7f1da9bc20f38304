import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { fixRichTextImages } from '@/core/richText/fixImages'
import { api } from '@/core/services'

async function fetchArticle(id: string): Promise<string> {
  if (!id) throw new DeadEnd('缺少内页 id')
  const { data } = await api.request('/api/product/inside/page/get', { id })
  if (!data?.content) throw new DeadEnd('内页响应为空')
  return fixRichTextImages(data.content)
}

export function createInsidePage() {
  // An article is the same for everybody.
  const session = new PageSession(() => null)
  const state = shallowReactive({ content: '', loading: false, failure: '' })
  let id = ''

  return withSession(session, {
    state,
    load(query: Record<string, string>): void {
      id = query.id ?? ''
    },
    async show(): Promise<void> {
      if (state.content) return
      await loadPage(state, session, async (isWanted) => {
        const content = await fetchArticle(id)
        if (isWanted()) state.content = content
      }, '加载失败', 'error')
    },
  })
}
