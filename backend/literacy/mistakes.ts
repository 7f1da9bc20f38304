import { defineFamily } from '../family.ts'
import { ids } from '../reading/store.ts'

/** A word that a pupil got wrong. The kind tells where: 1 reading aloud, 2 writing, 4 in a game. */
export interface Mistake { wordId: number, kind: number, at: number }

/** The mistake book: each word stands in it once for each kind. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/mistake/store': ({ params, user, world }) => {
      const books = world.store.collection<Mistake[]>('mistakes')
      const kind = Number(params.error_type)
      const added = ids(params.word_ids ?? params.word_id).map(wordId => ({ wordId, kind, at: Date.now() }))
      const known = (books.get(user.userid) ?? []).filter(old => !added.some(({ wordId }) => wordId === old.wordId && old.kind === kind))
      books.put(user.userid, [...known, ...added])
    },
  },
})
