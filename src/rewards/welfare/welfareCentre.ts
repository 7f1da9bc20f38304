/*
 * Keeps the state behind a list of free materials and a list of tasks, and returns it together
 * with the hooks of the page. A show runs refresh, which needs a visible session and a user and
 * then asks for both lists together through loadPage. Each loader writes into the one shared
 * state, provided its answer is still wanted when it arrives. Forgetting empties that state
 * together with the remembered grade.
 */
import { shallowReactive } from 'vue'
import type { WelfareTask } from '@/components/rewards/answers'
import { readBookHistory } from '@/core/books/history'
import { ExternalOpener } from '@/core/external/opener'
import { loadPage, loadTogether } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { appendQuery } from '@/core/router/url'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { MemberService } from './memberService'
import type { WelfareListItem } from './answers'

interface Parts {
  service?: Pick<MemberService, 'welfare' | 'tasks'>
  user?(): UserRecord | null
}

/** What families can do for small gifts, and the free materials for the grade of their textbook. */
export function createWelfareCentre({ service = new MemberService(), user = currentUser }: Parts = {}) {
  const session = new PageSession(user)
  // Shallow: a view notices a new array, but not a change within the old one, so the loaders
  // replace list and tasks whole.
  const state = shallowReactive({
    list: [] as WelfareListItem[],
    tasks: [] as WelfareTask[],
    loaded: false,
    loading: false,
    failure: '',
  })
  let loadedGrade: number | string | undefined

  async function loadMaterials(isWanted: () => boolean): Promise<void> {
    // Without a book history, or with one that has no grade, grade 1 is used.
    const grade = readBookHistory()?.grade_id ?? 1
    // A second show with grade 3 after grade 3 sends no request; once the history says 4, the list
    // is fetched again.
    if (grade === loadedGrade) return
    const list = await service.welfare(grade)
    // This comes before loadedGrade is set: a dropped answer that left its grade behind would make
    // the next show skip the fetch.
    if (!isWanted()) return
    loadedGrade = grade
    Object.assign(state, { list, loaded: true })
  }

  async function loadTasks(isWanted: () => boolean): Promise<void> {
    // Unlike the materials, the tasks are fetched at every refresh.
    const tasks = await service.tasks(user()?.unionid)
    if (isWanted()) state.tasks = tasks
  }

  async function refresh(): Promise<void> {
    if (!session.visible || !user()) return
    await loadPage(state, session, isWanted => loadTogether(loadMaterials(isWanted), loadTasks(isWanted)), '加载失败，请稍后重试')
  }

  function jump(url: string): void {
    if (!url || !session.visible) return
    if (/^https?:\/\//i.test(url)) void ExternalOpener.openWebview(url)
    else void navigate('navigateTo', { url })
  }

  return withSession(session, {
    state,
    jump,
    detail: (id: WelfareListItem['id']) => jump(appendQuery('/pkgMember/pages/welfareDetail/index', { id })),
    share: () => ({ title: '福利中心 - Voxbell', path: '/pkgMember/pages/welfare/index' }),

    show(): Promise<void> {
      return refresh()
    },
    forget(): void {
      // The grade has to go with the list: if it stayed, loadMaterials would return early and the
      // list would remain empty.
      loadedGrade = undefined
      Object.assign(state, { list: [], tasks: [], loaded: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
