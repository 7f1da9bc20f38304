/*
 * Answers lookups of pinyin sounds and of spelling words, for which nobody need sign in, and gives
 * out the alphabet as a JSON file. Both lookups pass through `withAddresses` with the world's
 * origin.
 */
import type { AlphabetFile } from '../../src/literacy/pinyin/alphabet/answers.ts'
import type { PhonemeList } from '../../src/literacy/pinyin/phoneme/answers.ts'
import { withAddresses } from '../content/addresses.ts'
import { alphabet, phonemes, spellingWords } from '../content/phonemes.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { ids } from '../params.ts'

/**
 * Ids without a phoneme drop out and the others keep their order: if 99 is unknown, 7,99,3 gives 7
 * and 3. Only an empty result is refused.
 */
function chosen({ params, world }: Pick<Call, 'params' | 'world'>): PhonemeList {
  const found = ids(params.ids).flatMap(id => phonemes.find(phoneme => phoneme.id === id) ?? [])
  if (!found.length) throw new Refusal(404, '没有找到这些拼音')
  return withAddresses({ name: String(params.name ?? ''), phonemes: found, symbol: found.map(({ symbol }) => symbol) }, world.origin)
}

/** The pinyin tables, and how each letter sounds, is written and is joined to syllables. */
export const family = defineFamily({
  anyone: {
    '/api/product/yw/phonemes/ids': chosen,
    '/api/product/yw/phonemes/words': ({ params, world }) => withAddresses([{ words: spellingWords(Number(params.id)) }], world.origin),
  },
  files: { '/qz-config/vxbl/alphabet.json': (): AlphabetFile => ({ alphabet }) },
})
