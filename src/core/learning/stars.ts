type Star = 'listen' | 'read' | 'recite'

/** The lit stars of the signed-in pupil, by article id. Articles without lit stars may be missing. */
export type ArticleStars = Record<string, Record<Star, boolean>>

/** `lightUps` names the lit stars of each article. */
export function buildArticleStars(lightUps?: Record<string, readonly string[]> | null): ArticleStars {
  return Object.fromEntries(Object.entries(lightUps ?? {}).map(([articleId, lit]) =>
    [articleId, { listen: lit.includes('listen'), read: lit.includes('read'), recite: lit.includes('recite') }]))
}
