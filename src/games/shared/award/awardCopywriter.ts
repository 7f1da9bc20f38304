import { fetchJson } from '@/core/config/appConfig'
import { urlBases } from '@/core/config/settings'
import { storage as storageService } from '@/core/services'
import type { UserRecord } from '@/core/session/user'
import type { StorageService } from '@/core/storage/service'
import { httpRequest } from '@/platform/http'

/** The texts for one number of stars, in parallel lists: each place is one variant. */
interface StarTexts { awardNames?: string[], popupText?: string[], shareText?: string[], seals?: string[] }

export interface AwardCopyFile {
  /** Keeps the histories of two games apart. */
  game?: string
  /** Under "star1" to "star3". */
  gameReport?: Record<string, StarTexts>
}

/** What a diploma says. */
export interface AwardCopy {
  awardName: string
  /** Rich text. */
  popupText: string
  shareText: string
  sealText: string
  /** How many pupils the result beats. */
  beatCount: number
}

interface AwardOptions {
  copywritingData?: AwardCopyFile
  /** Wrong answers for each question. */
  errorRate?: number
  /** Seconds for each question. */
  avgTime?: number
  /** Such as "生字练习". */
  exerciseType?: string
}

interface Parts {
  storage?: Pick<StorageService, 'getRaw' | 'setRaw'>
  random?(): number
  now?(): Date
  fetchFile?(): Promise<AwardCopyFile | undefined>
  landing?: number
}

/** Milliseconds in which the stars of a game land, and are looked at. */
const LANDING = 1500

const TIMEOUT = 8000
const REMEMBERED = 20
const ALL_EXERCISES = '字词练习'

export const fallbackAwardCopy: AwardCopy = { awardName: '学习小能手', popupText: '真棒！继续加油！', shareText: '我又进步了，你也来试试吧！', sealText: '表现优异', beatCount: 0 }

export async function fetchAwardCopyFile(path: string): Promise<AwardCopyFile | undefined> {
  const fetcher = { get: (url: string) => httpRequest({ url, timeout: TIMEOUT }) }
  return await fetchJson<AwardCopyFile>(`${urlBases.static}/${path}`, fetcher).catch(() => undefined) || undefined
}

/** A day as the marks of shown diplomas name it: without leading zeros. */
const awardPopupDate = (date: Date): string => [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-')

type UserId = UserRecord['userid'] | undefined

const markOf = (userid: UserId, game: string, player: UserId) => `report_popup_${userid}_${game}${String(player) === String(userid) ? '' : '_classmate'}`

function beatRange(star: number, { errorRate = 0, avgTime = 0 }: AwardOptions): [number, number] {
  if (errorRate >= 0.5 && avgTime >= 30) return [10, 20]
  if (star === 3) return [10, 1300]
  return star === 2 ? [3, 60] : [1, 20]
}

/** Finds words for diplomas, so that none come back before all have been used, and shows each game's diploma once a day. */
export class AwardCopywriter {
  private cached?: AwardCopyFile
  private flight?: Promise<AwardCopyFile | undefined>
  private parts: Required<Parts>

  constructor(parts: Parts = {}) {
    this.parts = {
      storage: storageService,
      random: Math.random,
      now: () => new Date(),
      fetchFile: () => fetchAwardCopyFile('assets/vxbl/json/game_copywriting_yw.json'),
      landing: LANDING,
      ...parts,
    }
  }

  /** `player` has played the game whose report is open; a classmate's diploma doesn't take away the pupil's own. */
  shouldShow(userid: UserId, game: string, player = userid): boolean {
    return !!userid && this.parts.storage.getRaw(markOf(userid, game, player)) !== awardPopupDate(this.parts.now())
  }

  mark(userid: UserId, game: string, player = userid): void {
    if (userid) this.parts.storage.setRaw(markOf(userid, game, player), awardPopupDate(this.parts.now()))
  }

  /** Comes when the stars of the game have landed: a pupil who goes on before that gets the diploma of the day another time. */
  async award(star: number, options: AwardOptions = {}): Promise<AwardCopy> {
    const landed = new Promise(resolve => setTimeout(resolve, this.parts.landing))
    const file = options.copywritingData ?? await this.load()
    await landed
    const report = file?.gameReport ?? {}
    const starKey = report[`star${star}`] ? `star${star}` : 'star1'
    const { awardNames = [], popupText = [], shareText = [], seals = [] } = report[starKey] ?? {}
    if (!awardNames.length) return fallbackAwardCopy

    const index = this.pick(awardNames.length, `game_award_history_${file?.game ? `${file.game}_` : ''}${starKey}`)
    const [low, high] = beatRange(star, options)
    const beatCount = low + Math.floor(this.parts.random() * (high - low + 1))
    const written = (text = '', count: string | number = beatCount) => {
      const counted = text.replace(/\{xx\}/gi, String(count)).replaceAll('XX', String(count))
      return this.forExercise(counted, options.exerciseType)
    }
    return {
      awardName: this.forExercise(awardNames[index]!, options.exerciseType),
      popupText: written(popupText[index], `<span style="color: #ff0000;">${beatCount}</span>`),
      shareText: written(shareText[index]),
      sealText: this.forExercise(seals[index] || '练习精通', options.exerciseType),
      beatCount,
    }
  }

  private forExercise(text: string, exercise?: string): string {
    return exercise && exercise !== ALL_EXERCISES ? text.replaceAll('字词', exercise.replace('练习', '')) : text
  }

  private load(): Promise<AwardCopyFile | undefined> {
    if (this.cached) return Promise.resolve(this.cached)
    this.flight ??= this.parts.fetchFile().then((file) => {
      this.cached = file
      this.flight = undefined
      return file
    })
    return this.flight
  }

  /** The place of a text that wasn't used lately. */
  private pick(count: number, historyKey: string): number {
    const stored = this.parts.storage.getRaw(historyKey)
    let used = Array.isArray(stored) ? stored.filter(Number.isInteger) as number[] : []
    const all = Array.from({ length: count }, (_, index) => index)
    let fresh = all.filter(index => !used.includes(index))
    if (!fresh.length) [used, fresh] = [[], all]
    const index = fresh[Math.floor(this.parts.random() * fresh.length)]!
    this.parts.storage.setRaw(historyKey, [...used, index].slice(-REMEMBERED))
    return index
  }
}

export const defaultAwardCopywriter = new AwardCopywriter()
