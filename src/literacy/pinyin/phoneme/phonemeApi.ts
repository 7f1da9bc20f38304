import type { ApiClient } from '@/core/api/client'
import { decodeResponsePayload } from '@/core/api/payload'
import { api } from '@/core/services'
import type { Phoneme, PhonemeList } from './answers'

type Id = number | string

export const WORDS_PER_GROUP = 10

const filled = (texts: (string | undefined)[]) => texts.filter(text => !!text) as string[]

export class PhonemeApi {
  constructor(private client: Pick<ApiClient, 'request'>) {}

  async list(name: string, ids: string[]): Promise<PhonemeList> {
    const { data } = await this.client.request('/api/product/yw/phonemes/ids', { name, ids })
    return decodeResponsePayload(data)
  }

  async loadPhonemeWords(id: Id): Promise<Required<Pick<Phoneme, 'words' | 'wordGroups'>>> {
    const { data } = await this.client.request('/api/product/yw/phonemes/words', { id })
    const [first] = decodeResponsePayload(data)
    const words = (first?.words ?? []).map(word => ({
      ...word,
      titles: filled([word.title1, word.title2, word.title3, word.symbol]),
      audio_srcs: filled([word.title1_audio, word.title2_audio, word.title3_audio, word.audio]),
    }))
    const wordGroups = words.flatMap((_, at) => at % WORDS_PER_GROUP ? [] : [words.slice(at, at + WORDS_PER_GROUP)])
    return { words, wordGroups }
  }
}

export const phonemeApi = new PhonemeApi(api)
