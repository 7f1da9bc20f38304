/** Marks the word wherever it stands in a text, which may hold markup. */
export const highlightWordHtml = (text: string, word?: string): string => word ? text.replaceAll(word, () => `<b>${word}</b>`) : text
