const BEHIND_MARK = /([，。！？；：、…～）》”])(?=[^\s\u200b，。！？；：、…～）》”])/g
const BEFORE_BRACKET = /([^\s\u200b（《“])(?=[（《“])/g
const BREAK = '$1\u200b'

/**
 * Where words are kept together, a line ends behind a Chinese mark, or before a bracket. WebKit doesn't know that, and breaks
 * such a sentence anywhere, even before its last mark: it has to be told each place by a space without a width.
 */
export const withBreaks = (text: string): string => text.replace(BEHIND_MARK, BREAK).replace(BEFORE_BRACKET, BREAK)

/** The class for a text's title. Long ones without any mark have no such place: their lines are evened out, or the last character would stand alone. */
export const titleClass = (title = ''): string => withBreaks(title) === title ? 'unmarked' : 'phrases'

/** Only WebKit knows this property. */
export const needsBreaks = (): boolean => typeof CSS !== 'undefined' && CSS.supports('hanging-punctuation', 'first')
