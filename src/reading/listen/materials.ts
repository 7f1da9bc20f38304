import { messageOf } from '@/core/messageOf'
import { type ListeningContext, tell } from './context'

/** What is fetched only when the pupil asks for it: the best readings of classmates, and the lesson's video. */
export function createMaterials(context: ListeningContext) {
  const { options: { service, user }, state, text, session } = context
  let ranksUnderWay = ''
  let isVideoUnderWay = false

  /** Whether the page, its user and its text are still those that asked. */
  function watchChanges(): () => boolean {
    const token = session.capture()
    const { article } = text
    return () => session.valid(token) && text.article === article
  }

  return {
    async loadRanks(): Promise<void> {
      const { article } = text
      const userid = user()?.userid
      const key = `${article?.id}:${userid}`
      if (!article || !userid || state.ranksLoaded || ranksUnderWay === key) return
      const isWanted = watchChanges()
      ranksUnderWay = key
      try {
        const ranks = await service.ranks(article.id, userid)
        if (!isWanted()) return
        text.ranks = ranks
        state.ranksLoaded = true
      }
      catch (error) {
        tell(context, messageOf(error, '请求错误'))
      }
      finally {
        if (ranksUnderWay === key) ranksUnderWay = ''
      }
    },

    async playVideo(): Promise<void> {
      const { article } = text
      if (!session.visible || !article || !user() || isVideoUnderWay) return
      const isWanted = watchChanges()
      isVideoUnderWay = true
      try {
        const video = await service.video(article.id)
        if (isWanted() && video?.video_url) Object.assign(state, { videoUrl: video.video_url, videoPlaying: true })
      }
      catch (error) {
        tell(context, messageOf(error, '请求错误'))
      }
      finally {
        isVideoUnderWay = false
      }
    },
  }
}
