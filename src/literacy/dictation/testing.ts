/*
 * Gives the dictation tests two words and the surroundings that a page model expects: a signed-in
 * user, an api of spies and an audio owner over a silent player. Each call makes new spies and a
 * new Pinia, so nothing counted in one test reaches the next.
 */
import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'
import { dialogs } from '@/platform/dialogs'
import { BackgroundAudioOwner } from '@/study/audio/owner'
import { createSilentPlayer } from '@/study/audio/testing'
import type { Delivery } from '@/study/outbox/outbox'
import type { WordItem } from '../words/wordItem'

export const si: WordItem = { id: 24605, value: '思', py: 'sī', audio: 'si.mp3', words: [{ content: '思', pinyin: 'sī' }] }
export const mingYue: WordItem = {
  id: 5, value: '明月', py: 'míng,yuè', read_audio: 'ming-yue-slow.mp3', audio: 'ming-yue.mp3',
  words: [{ content: '明', pinyin: 'míng' }, { content: '月', pinyin: 'yuè' }],
}

/** What a dictation needs around it, with a player that doesn't sound. */
export function dictationParts(words: WordItem[] = [si, mingYue]) {
  setActivePinia(createPinia())
  const speaker = createSilentPlayer()
  const heard: string[] = []
  // Reports a position above 0 at once, which ends the paper dictation's wait for the sound; after
  // `play` alone its word time would stand still.
  speaker.play.mockImplementation(() => {
    speaker.paused = false
    heard.push(speaker.src.split('/').at(-1)!)
    speaker.tell('play')
    speaker.hear([0.2], 1)
  })
  const account = { user: { userid: 7 } as { userid: number } | null }
  let records = 0
  return {
    speaker,
    /** The files that were played. */
    heard,
    account,
    toast: () => dialogs.toast?.title,
    parts: {
      api: {
        query: vi.fn(async () => ({ title: '静夜思', words })),
        store: vi.fn(async (_record: unknown, _delivery?: Delivery): Promise<{ record_id?: number } | null> => ({ record_id: ++records })),
        statistic: vi.fn(async () => ({ code: 200, msg: '', data: null })),
        mistake: vi.fn(async () => {}),
      },
      user: () => account.user,
      player: new BackgroundAudioOwner(() => speaker),
    },
  }
}

/**
 * Needs fake timers. `seconds(0)` moves no time, but lets promises that are ready settle.
 */
export const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)
