/**
 * Names what a pupil can switch on or off in a game and turns whatever was stored into a complete
 * set of choices.
 */
export type GameChannel = 'music' | 'sound' | 'effects' | 'vibration' | 'voice'

export interface GameSettingItem { key: GameChannel, label: string, description: string, enabled: boolean }

/** The pupil's choices for one game. */
export type GameSettingsRecord = Record<GameChannel, boolean>

/** In the order in which the settings show them. */
export const gameSettingItems: readonly Omit<GameSettingItem, 'enabled'>[] = [
  { key: 'music', label: '音乐', description: '背景音乐' },
  { key: 'sound', label: '音效', description: '点击、答题及过关提示音' },
  { key: 'effects', label: '特效', description: '连击、闪光及庆祝等效果' },
  { key: 'vibration', label: '震动', description: '设备震动反馈' },
  { key: 'voice', label: '语音播报', description: '游戏内容朗读' },
]

/**
 * Each game has a key of its own, so a choice made in one doesn't touch another.
 */
export const settingsKey = (game: string): string => `game_settings_v1_${game}`

export function readGameSettings(stored: unknown): GameSettingsRecord {
  // Object turns null or undefined into an empty object, so a first visit finds everything
  // switched on.
  const choices = Object(stored) as Partial<Record<GameChannel, unknown>>
  // Anything but a plain false counts as on, including a missing key.
  const isOn = (key: GameChannel) => choices[key] !== false
  return { music: isOn('music'), sound: isOn('sound'), effects: isOn('effects'), vibration: isOn('vibration'), voice: isOn('voice') }
}
