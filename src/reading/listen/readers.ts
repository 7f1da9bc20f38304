/*
 * Gathers who can be heard for a text, from the article's list, its single reader or a pupil's
 * ranking row. Entries are copied, so the input stays as it was.
 */
import { featuredReaderDescription } from '@/core/config/settings'
import { defaultAvatar } from '@/core/profile/avatar'
import type { ReaderEntry, TextbookArticle } from '@/study/lessons/article'
import type { ReadingRankRow } from '@/study/lessons/rankRow'

const STANDARD = '标准示范朗读'

const isFeatured = ({ is_vip }: ReaderEntry) => is_vip === 1

/** Who can read the text, featured readers first, and whom the pupil hears first. */
export function pickReaders(article: TextbookArticle): { readers: ReaderEntry[], current: ReaderEntry } {
  // An empty list counts as none; the single reader then steps in, marked as not featured.
  const all = article.readers?.length ? article.readers : article.reader ? [{ ...article.reader, is_vip: 0 }] : []
  const readers = [
    ...all.filter(isFeatured).map(reader => ({ ...reader, desc: featuredReaderDescription })),
    ...all.filter(reader => !isFeatured(reader)).map(reader => ({ ...reader, desc: STANDARD })),
  ]
  return { readers, current: readers[0] ?? { audio: article.audio ?? '', name: '名师朗读', avatar: defaultAvatar, is_vip: 0 } }
}

/**
 * Ranking rows carry audio_url instead. What pupilAsReader returns has the key, too, and passes.
 */
export const isModelReader = (entry: ReaderEntry | ReadingRankRow): entry is ReaderEntry => 'audio' in entry

/** A pupil's recording, which nobody has timed. */
export const pupilAsReader = ({ audio_url, nickname, avatar }: ReadingRankRow): ReaderEntry => ({ audio: audio_url, name: nickname, avatar, is_vip: 0 })
