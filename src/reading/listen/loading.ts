/*
 * Loads an article, spreads it over the shared `text` and `state`, then hands over to playback,
 * which starts it, holds it back or lets the player go. A failed request comes back as an outcome,
 * not as a rejection. The book is fetched apart from it, and kept once it has arrived.
 */
import { isDeadEnd } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { type ListeningContext, tell } from './context'
import type { Playback } from './playback'
import { pickReaders } from './readers'

const PINYIN_GRADES = [1, 2, 3]

type Outcome = 'arrived' | 'failed' | 'refused'

/** Fetches the text that the state names, and the book that it stands in. */
export function createLoader(context: ListeningContext, playback: Playback) {
  const { options, state, text, isAlive } = context
  // Set while an article is on its way. Whoever joins gets that request's outcome, and their own
  // `isContinuation` has no effect.
  let pending: Promise<Outcome> | undefined

  async function fetch(isContinuation: boolean): Promise<Outcome> {
    Object.assign(state, { loading: true, failure: '' })
    try {
      const article = await options.service.article(state.id, state.group)
      if (!isAlive()) return 'failed'
      const { readers, current } = pickReaders(article)
      // The chosen reader's timing wins unless it is empty: with `[]` there and 40 entries in the
      // article, the article's are taken.
      Object.assign(text, {
        article,
        examples: readers,
        current,
        krc: [current.krc, article.krc].find(timing => timing?.length) ?? [],
        ranks: [],
        reward: isContinuation ? text.reward : null,
      })
      // Pinyin shows for grade 2 if the text has any, but not for grade 4 or a missing grade.
      Object.assign(state, {
        readerLevel: 0,
        readerSections: [],
        ranksLoaded: false,
        memory: false,
        videoPlaying: false,
        videoUrl: '',
        showPy: !!article.text_py?.length && PINYIN_GRADES.includes(article.grade_id!),
      })
      // Has to come after `text` is filled, as playback takes the audio and title from there.
      playback.begin(isContinuation)
      return 'arrived'
    }
    catch (error) {
      noteFailure(state, error, '加载失败')
      // A link without a text leaves nothing on the page but this message.
      if (state.id) tell(context, state.failure)
      return isDeadEnd(error) ? 'refused' : 'failed'
    }
    finally {
      state.loading = false
      pending = undefined
    }
  }

  return {
    /** Everybody who asks meanwhile waits for the same one. */
    article: (isContinuation = false): Promise<Outcome> => pending ??= fetch(isContinuation),

    async book(): Promise<void> {
      if (!state.bookId || text.book) return
      try {
        const book = await options.book(state.bookId)
        if (isAlive()) text.book = book
      }
      catch (error) {
        tell(context, messageOf(error, '请求错误'))
      }
    },
  }
}
