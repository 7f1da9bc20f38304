import { withinTime } from '@/platform/timeLimit'
import { Draft, homeworkPlace } from '@/study/drafts/draft'
import { noteDate } from '@/study/drafts/homeworkDates'
import { RecordingLost } from '@/study/speech/copyRecording'
import type { WordItem } from '../words/wordItem'
import { isDone, type WordReadContext, type WordReadResult } from './context'

/** A word that was read for a homework, until that is handed in. */
type KeptReading = Omit<WordReadResult, 'kept'> & { word: WordItem['id'], isCopied: boolean }

const LONGEST_COPYING = 3000
const ignore = () => {}

/** The words that were read, and their recordings. Those of a homework stay on the device until it is handed in. */
export function createReadings(context: WordReadContext) {
  const { parts, state } = context
  /** What was kept of the homework is gone by then. */
  let isHandedIn = false

  function homework(): string {
    const { id, member } = context.assignment
    return homeworkPlace(parts.user()?.userid ?? '', id, member)
  }

  const draft = () => new Draft<KeptReading>(`${homework()}words/`)

  /** The speech service keeps a recording for a while only. */
  async function copyRecording(place: number, { key, info }: WordReadResult): Promise<void> {
    if (!info.audioUrl) throw new RecordingLost('录音地址为空，请重新跟读')
    await parts.persist(info.audioUrl, key, () => state.results.get(place)?.key === key)
  }

  function keepRecording(place: number, result: WordReadResult): Promise<void> {
    result.kept ??= copyRecording(place, result).catch((error) => {
      result.kept = undefined
      throw error
    })
    return result.kept
  }

  /** Written down once more when its recording is safe. */
  function writeDown(place: number, result: WordReadResult): void {
    const mine = draft()
    const { kept, ...reading } = result
    const word = state.words[place]!.id
    const keep = (isCopied: boolean) => mine.keep(String(word), { ...reading, word, isCopied })
    void keep(false)
    // By then it may have been read anew, or handed in.
    kept?.then(() => state.results.get(place) === result && !isHandedIn && keep(true), ignore)
  }

  /** Each word was read, and well enough for the homework. Of one that waits for its score nobody knows. */
  const areGood = (waiting?: number) => state.words.every((_, place) => place === waiting || isDone(context, place))

  /** Only another reading helps these words: leads back to the first of them. */
  function readAgain(places: number[]): void {
    const results = new Map(state.results)
    for (const place of places) {
      results.delete(place)
      if (context.assignment.active) void draft().remove(String(state.words[place]!.id))
    }
    Object.assign(state, { results, index: Math.min(...places) })
  }

  return {
    areGood,
    handedIn: () => { isHandedIn = true },

    add(place: number, result: WordReadResult): void {
      state.results = new Map(state.results).set(place, result)
      keepRecording(place, result).catch(ignore)
      if (!context.assignment.active) return
      writeDown(place, result)
      if (areGood()) noteDate(homework(), context.newest!.at)
    },

    /** The current word was read, and waits for its score. If no other is missing, the homework counts from now on: the app may end before there is a network. */
    hold(at: number): void {
      if (context.assignment.active && areGood(state.index)) noteDate(homework(), at)
    },

    /** Words that were read on an earlier visit needn't be read again. */
    async restore(words: readonly WordItem[]): Promise<ReadonlyMap<number, WordReadResult>> {
      const pieces = context.assignment.active ? await draft().pieces() : []
      const results = new Map<number, WordReadResult>()
      for (const { word, isCopied, ...reading } of pieces) {
        const place = words.findIndex(({ id }) => id === word)
        if (place >= 0) results.set(place, { ...reading, ...isCopied && { kept: Promise.resolve() } })
      }
      return results
    },

    /** Leads back to the first word whose recording is gone for good. A weak line holds nothing up: the server completes the copies. */
    async requireSound(isWanted: () => boolean): Promise<void> {
      const copies = state.words.map((_, place) => keepRecording(place, state.results.get(place)!).then(() => undefined, error => ({ place, error })))
      const failures = await withinTime(LONGEST_COPYING, Promise.all(copies)).catch(() => [])
      const lost = failures.find(failure => failure?.error instanceof RecordingLost)
      if (!lost || !isWanted()) return
      readAgain([lost.place])
      throw lost.error
    },

    /** The server has lost the recordings of these words. */
    letGo(ids: readonly unknown[]): void {
      const places = [...state.results.keys()].filter(place => ids.includes(state.words[place]!.id))
      if (places.length) readAgain(places)
    },
  }
}
