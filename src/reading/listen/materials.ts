import { messageOf } from '@/core/messageOf'
import type { UserRecord } from '@/core/session/user'
import { type ListeningContext, tell } from './context'

/** What is fetched only when the pupil asks for it: the best readings of classmates, and the lesson's video. */
export function createMaterials(context: ListeningContext) {
  const { options: { service, user }, state, text, session } = context
  const underWay = new Set<string>()

  /** Each is on its way once. The answer counts for the same text and pupil, and for the same showing of the page, as the best readers may have changed by the next. */
  async function fetch<Answer>(name: string, ask: (articleId: number, userid: UserRecord['userid']) => Promise<Answer>, take: (answer: Answer) => void): Promise<void> {
    const { article } = text
    const userid = user()?.userid
    const key = `${name} ${article?.id}`
    if (!session.visible || !article || !userid || underWay.has(key)) return
    const view = session.capture()
    const isWanted = () => session.valid(view) && text.article === article
    underWay.add(key)
    const settled = session.during(() => underWay.delete(key))
    try {
      const answer = await ask(article.id, userid)
      if (isWanted()) take(answer)
    }
    catch (error) {
      if (isWanted()) tell(context, messageOf(error, '请求错误'))
    }
    finally {
      settled()
    }
  }

  return {
    async loadRanks(): Promise<void> {
      if (state.ranksLoaded) return
      await fetch('ranks', (id, userid) => service.ranks(id, userid), (ranks) => {
        text.ranks = ranks
        state.ranksLoaded = true
      })
    },

    playVideo: () => fetch('video', id => service.video(id), (video) => {
      if (video?.video_url) Object.assign(state, { videoUrl: video.video_url, videoPlaying: true })
    }),
  }
}
