import type { ApiClient } from '@/core/api/client'
import { api } from '@/core/services'

/** The characters that can be taken apart, a level each. */
export interface ChaiziLevelList {
  list?: ChaiziLevelGroup[]
  /** The character with which the game is explained. */
  tutorial?: { id: number } | null
}

export interface ChaiziLevelGroup {
  id?: number
  chapter_id?: number
  grade_id?: number
  term_id?: number
  chapter_name?: string
  levels?: ChaiziLevelRow[]
}

export interface ChaiziLevelRow {
  id?: number
  /** This pupil has passed it. */
  is_done?: boolean | number
  word?: { id?: number, word?: string }
}

export interface ChaiziWordItem {
  id?: number
  word?: string
  /** In the order of writing. */
  strokes?: { code?: number, name?: string }[]
  /** Each group of codes is one way to build the character. */
  answers?: { char?: string, pinyin?: string, code_groups?: unknown[] }[]
  /** Before a syllable and ".mp3" this is the address of its sound. */
  pinyin_spell_audio_prefix?: string
}

export class ChaiziApi {
  constructor(private client: Pick<ApiClient, 'request'> = api) {}

  async list(): Promise<ChaiziLevelList> {
    return (await this.client.request('/api/product/yw/game/chaizi/level/list', {})).data
  }

  async word(word_id: number): Promise<ChaiziWordItem> {
    return (await this.client.request('/api/product/yw/chaizi/word/item', { word_id })).data
  }
}
