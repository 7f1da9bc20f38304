/** What the pupil can choose. The texts are stored and shown as they are. */
export const listeningSpeeds: readonly string[] = ['0.5', '0.75', '1.0', '1.25', '1.5', '2.0']

export const loopModes = { off: 0, lesson: 1, list: 2, unit: 3 } as const

/** By loop mode. */
export const loopModeLabels: readonly string[] = ['关闭', '本课', '列表', '单元']

/** The first one stands for no timer. */
export const sleepTimerMinutes: readonly number[] = [0, 10, 20, 30, 45, 60]

export type ListeningAction = 'read' | 'recite' | 'feedback' | 'ebook' | 'morning' | 'study' | 'write' | 'word-read'
