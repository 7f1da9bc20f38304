/** What cards in a chat say and show, by what is shared. */
export const shares: Record<number, { content: string, picture: string }> = {
  1: { content: '每天读一课，课文越读越顺！听、读、背、练都在这里', picture: 'reading' },
  2: { content: '我在用学习攒的 mirel 换礼物，一起来吧！', picture: 'gifts' },
  4: { content: '汉字消消乐，边玩边认字，来比比谁更快！', picture: 'words' },
  5: { content: '今天的朗读挑战我完成了，你也来试试！', picture: 'challenge' },
  9: { content: '和我一起每日晨读，十分钟读出好语感！', picture: 'morning' },
  10: { content: '这一课的生字，我会认也会写，你呢？', picture: 'characters' },
}
