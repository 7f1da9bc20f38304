import { readdirSync } from 'node:fs'
import type { ArticleCatalogEntry } from '../../src/study/lessons/article.ts'
import { readJson } from './json.ts'
import { poets } from './poems.ts'
import type { Text } from './texts.ts'

/** What a poem says, in a child's words. */
export interface Explanation {
  /** Every line of the poem, and what it means. */
  lines: [line: string, translation: string][]
  /** "疑：好像。" */
  notes: string[]
  appreciation: string[]
}

/** The poems that are explained, by the names of their texts. */
export const explanations = new Map(readdirSync(new URL('explanations/', import.meta.url))
  .flatMap(file => Object.entries(readJson(`explanations/${file}`) as Record<string, Explanation>)))

/** What else there is to know about a text: the tabs beside it. */
export function furtherTabs({ name, author }: Text): ArticleCatalogEntry[] {
  const explanation = explanations.get(name)
  const poet = poets.find(poet => poet.name === author?.[0])
  return [
    ...explanation
      ? [
          { type: 'poetry', name: '译文', text: explanation.lines.map(([line]) => line), translation: explanation.lines.map(([, translation]) => translation) },
          { type: 'comment', name: '注释', text: explanation.notes },
          { type: 'appreciation', name: '赏析', text: explanation.appreciation },
        ]
      : [],
    ...poet ? [{ type: 'author', name: '作者', intro: poet.intro }] : [],
  ]
}
