import { shallowReactive } from 'vue'
import { homeworkPictures } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import type { TeachApi } from '@/study/classes/teachApi'
import type { TeacherClassroom } from '@/study/classes/teachRecords'

interface Parts {
  teach: Pick<TeachApi, 'getBridgeClassrooms'>
  user(): UserRecord | null
}

/** A teacher invites pupils and parents to a class. */
export function createTeacherInviteModel({ teach, user }: Parts) {
  const session = new PageSession(user)
  const state = shallowReactive({ visible: false, info: null as TeacherClassroom | null, loading: false, failure: '' })
  let id = ''
  let owner = user()?.userid

  const load = () => loadPage(state, session, async (isWanted) => {
    if (!id) throw new Error('参数缺失')
    const answer = await teach.getBridgeClassrooms({})
    if (!isWanted()) return
    const info = answer?.list?.find(({ class_id }) => String(class_id) === id)
    if (!info) throw new Error('班级不存在或无权限')
    state.info = info
  }, '加载失败，请重试')

  return {
    state,
    load(query: Record<string, string>): void {
      id = query.class_id ?? ''
    },
    async show(): Promise<void> {
      session.show()
      state.visible = true
      if (!state.info) await load()
    },
    hide(): void {
      session.hide()
      Object.assign(state, { visible: false, loading: false })
    },
    dispose: () => session.dispose(),
    identityChanged(): void {
      if (owner === user()?.userid) return
      owner = user()?.userid
      Object.assign(state, { info: null, loading: false, failure: '' })
      if (session.visible) void load()
    },

    share(): PageShareSpec {
      const { class_id, code, name } = state.info!
      return {
        title: `口令【${code}】请同学们点击加入【${name}】`,
        path: '/pkgHomework/pages/classHomework/index',
        params: { class_id },
        imageUrl: `${homeworkPictures}/share-class.png`,
      }
    },
  } satisfies PageModel & Record<string, unknown>
}
