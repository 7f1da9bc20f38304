/*
 * Finds one class among the teacher's own and makes the card that invites pupils and parents to
 * it. `load` takes the id from the address, `show` fetches the classes, and `share` builds the
 * card from the one found. A missing id or a class that isn't in the list ends as a failure on the
 * page.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { homeworkPictures } from '@/core/config/settings'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { PageShareSpec } from '@/core/share/builder'
import type { TeachApi } from '@/study/classes/teachApi'
import type { TeacherClassroom } from '@/study/classes/teachRecords'

/** A teacher invites pupils and parents to a class. */
export function createTeacherInviteModel(teach: Pick<TeachApi, 'getBridgeClassrooms'>) {
  const session = new PageSession()
  const state = shallowReactive({ info: null as TeacherClassroom | null, loading: false, failure: '' })
  let id = ''

  const load = () => loadPage(state, session, async (isWanted) => {
    if (!id) throw new DeadEnd('参数缺失')
    const answer = await teach.getBridgeClassrooms({})
    // Before the search, so that a late answer can neither set a class nor raise an error.
    if (!isWanted()) return
    // The address gives text while the server's id may be a number, so both are compared as text.
    const info = answer?.list?.find(({ class_id }) => String(class_id) === id)
    if (!info) throw new DeadEnd('班级不存在或无权限')
    state.info = info
  }, '加载失败，请重试')

  return withSession(session, {
    state,
    load(query: Record<string, string>): void {
      id = query.class_id ?? ''
    },
    async show(): Promise<void> {
      // A class that was found is kept over later shows; after a failure `info` is still null, and
      // showing again retries.
      if (!state.info) await load()
    },
    forget(): void {
      Object.assign(state, { info: null, failure: '' })
    },

    share(): PageShareSpec {
      // Needs a loaded class: the page may offer sharing once `info` is filled.
      const { class_id, code, name } = state.info!
      return {
        title: `口令【${code}】请同学们点击加入【${name}】`,
        path: '/pkgHomework/pages/classHomework/index',
        params: { class_id },
        imageUrl: `${homeworkPictures}/share-class.png`,
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
