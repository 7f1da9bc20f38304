import type { StorageService } from '@/core/storage/service'

const CHOSEN = 'text_hidden_type'
const WEEK = 604_800_000

/** How much of the text a pupil sees who recites it. The types are kept and sent under these very names. */
export const reciteHintModes = [
  {
    mode: 1,
    type: 'through_sentence',
    text: '隔句背诵',
    desc: '适合巩固单句记忆',
    intro: '每隔一句空一句，适合巩固单句记忆',
    preview: ['床前明月光，_____。', '举头望明月，_____。'],
  },
  {
    mode: 2,
    type: 'romdom',
    text: '随机掏空',
    desc: '适合初次背诵辅助记忆',
    intro: '随机掏空文字显示，适合初次背诵辅助记忆',
    preview: ['床前明_光，疑_地上霜。', '举头_明月，低头思_乡。'],
  },
  {
    mode: 3,
    type: 'first_char',
    text: '只看首字',
    desc: '适合巩固全文记忆',
    intro: '只展示每句第一个字，适合巩固全文记忆',
    preview: ['床____，疑____。', '举____，低____。'],
  },
  {
    mode: 4,
    type: 'no_look',
    text: '不看课文',
    desc: '适合检查全文记忆',
    intro: '不展示任何文字，适合检查全文记忆',
    preview: ['_____，_____。', '_____，_____。'],
  },
] as const

export type ReciteHintMode = typeof reciteHintModes[number]
export type ReciteHintType = ReciteHintMode['type']
export type HintStorage = Pick<StorageService, 'getCache' | 'setMark'>

/** Remembers the choice for a week. Whoever never chose sees nothing of the text. */
export function chooseReciteHintMode(type: unknown, storage: HintStorage): ReciteHintMode {
  const chosen = reciteHintModes.find(mode => mode.type === type) ?? reciteHintModes[3]
  storage.setMark(CHOSEN, chosen.type, WEEK)
  return chosen
}

export const recallReciteHintMode = (storage: HintStorage): ReciteHintMode => chooseReciteHintMode(storage.getCache(CHOSEN), storage)
