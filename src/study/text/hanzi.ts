const HANZI = /[\u4e00-\u9fa5]/
const OTHERS = /[^\u4e00-\u9fa5]/gu

/** Whether the text holds a Chinese character that the speech service and the pinyin lists know. Rarer ones count as marks. */
export const isHanzi = (text: string): boolean => HANZI.test(text)

export const hanziOnly = (text: string): string => text.replace(OTHERS, '')
