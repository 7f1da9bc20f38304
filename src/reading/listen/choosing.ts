/*
 * Changes the reader or the chapter in the shared state and leaves the sound to `playback`.
 * Another reader is claimed at once, while another chapter has to pass the loader and is taken
 * back if it doesn't arrive. A chapter that the playlist wanted is then tried again later.
 */
import type { ChapterItem } from '@/core/learning/chapterItem'
import type { ReaderEntry } from '@/study/lessons/article'
import type { ReadingRankRow } from '@/study/lessons/rankRow'
import type { ListeningContext } from './context'
import type { createLoader } from './loading'
import type { Playback } from './playback'
import { groupOf, nextInPlaylist } from './playlist'
import { isModelReader, pupilAsReader } from './readers'

/** Changes what is heard: another reader, or another text of the playlist. */
export function createChoice({ state, text, session, isAlive }: ListeningContext, playback: Playback, loader: ReturnType<typeof createLoader>) {
  let latest = 0

  const choice = {
    reader(entry: ReaderEntry | ReadingRankRow): void {
      if (!session.visible) return
      const isModel = isModelReader(entry)
      text.current = isModel ? entry : pupilAsReader(entry)
      text.krc = (isModel && entry.krc) || []
      playback.reset()
      Object.assign(state, {
        modal: '',
        readerLevel: isModel ? 0 : entry.level ?? 0,
        readerSections: isModel ? [] : entry.read_sections ?? [],
      })
      playback.claim(true)
    },

    /** `isContinuation`: not the pupil wants it, the text before has ended. */
    async chapter(node: ChapterItem, isContinuation = false): Promise<void> {
      if (!isAlive() || node.state === 'disable' || (isContinuation && state.loading)) return
      // Of taps on 72, 73 and 71 the first loads and the others wait with 2 and 3; only 3 still
      // equals `latest` afterwards.
      const mine = ++latest
      if (state.loading) {
        // Of several taps on a slow line the last one counts.
        state.modal = ''
        await loader.article()
        if (mine !== latest || !session.visible) return
      }
      const { id, group } = state
      if (Number(node.id) === id) return
      const wasPlaying = playback.makeWay()
      if (!isContinuation) {
        session.reset()
        text.reward = null
      }
      // The loader is given no id, so the state has to name the new chapter before the call.
      Object.assign(state, { id: Number(node.id), group: groupOf(node), modal: '' })
      const outcome = await loader.article(isContinuation)
      if (outcome === 'arrived') return
      // The old text stays, with everything that belongs to it.
      Object.assign(state, { id, group })
      if (wasPlaying) playback.resume()
      if (!isContinuation) return
      const former = { id: Number(node.id), group: groupOf(node) }
      // A refused chapter is passed over, counting from itself and not from the one still loaded:
      // after 72 comes 73. Any other failure keeps the same chapter.
      const next = outcome === 'refused' && nextInPlaylist(text.chapters, former, state.loop) || node
      // If the list has come round to the loaded text, it is only claimed again.
      playback.tryLater(() => Number(next.id) === state.id ? playback.claim(true) : void choice.chapter(next, true))
    },
  }
  return choice
}
