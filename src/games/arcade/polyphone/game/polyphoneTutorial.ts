import type { PolyphoneWordItem } from '../levels/polyphoneLevels'

const polyphoneTutorialEntry = {
  id: 'tutorial',
  char: '乐',
  readings: [{ pinyin: 'lè', words: ['快乐'] }, { pinyin: 'yuè', words: ['音乐'] }],
}

/** The only word of the tutorial, which waits on the belt. */
export const polyphoneTutorial: PolyphoneWordItem = {
  entry: polyphoneTutorialEntry,
  pinyin: new Map([['音乐', ['yīn', 'yuè']]]),
  words: [{ word: '音乐', readingIndex: 1 }],
}

export const TUTORIAL_TIP = '「音乐」里的「乐」读 yuè，把词语拖进「yuè」读音柜中。'
