// The numbers of the battle. They were tuned together by letting pupils of several kinds play thousands of simulated battles:
// whoever spells nothing loses, and steady spelling wins on every level. Times are in seconds, lengths in the field's own
// points, speeds in points a second.

/** The battle's clock: so many steps a second. */
export const STEPS = 60
export const LIVES = 6
export const FIELD = { width: 800, height: 240 }

/** From the forest to the school. */
export const PATH = [[0, 55], [160, 55], [160, 185], [370, 185], [370, 55], [580, 55], [580, 185], [770, 185]] as const
export const SCHOOL = { x: 770, y: 185 }
export const TOWER_PLACES = [212, 265, 318, 422, 475, 528, 640, 700].map(x => ({ x, y: 120 }))
/** Towers are built where the foremost monster will be after so many points of its way: at the entrance nobody would see a fight. */
export const AHEAD = 600
export const TOWER_SCALE = 0.5
/** Letters that make a tower golden: it needs no more. */
export const GOLD = 7

export const FIRST_WAVE = 6
/** Between two waves. Every right word brings the next one nearer. */
export const PAUSE = { seconds: 10, shorter: 3, least: 2 }
/** A right word makes every tower fire so often at once. */
export const VOLLEY = 2
/** And throws the boss back, once he has passed the first bend: no tower reaches the entrance, where a quick speller would hold him for ever. */
export const PUSH = { points: 30, from: 160 }
/** Who reaches the school rings its bell, which throws all others back. */
export const BELL = 80
/** Into an empty field the next monster of a wave comes as soon as this. */
export const HURRY = 0.4
/** More monsters never walk at a time. */
export const CROWD = 24

/** Of each lost life in a wave the next one gets so much softer, but not below the least. */
export const MERCY = { perLife: 0.15, least: 0.7 }
export const TOUGHEST = 3

export interface MonsterKind {
  name: 'walker' | 'runner' | 'giant' | 'boss'
  speed: number
  /** Of the wave's hit points. */
  strength: number
  /** What it costs when it reaches the school. */
  lives: number
  /** By this share its hit points differ from those of its like. */
  variety: number
}

/** No two monsters are alike. */
export const VARIETY = 0.5

const KINDS: Record<string, MonsterKind> = {
  w: { name: 'walker', speed: 30, strength: 1, lives: 1, variety: VARIETY },
  r: { name: 'runner', speed: 46, strength: 0.6, lives: 1, variety: VARIETY },
  g: { name: 'giant', speed: 22, strength: 2.5, lives: 1, variety: VARIETY },
  B: { name: 'boss', speed: 17, strength: 10, lives: 3, variety: 0 },
}
const inOrder = (letters: string) => Array.from(letters, letter => KINDS[letter]!)

/** `gap` lies between two monsters. */
export const WAVES = [
  { monsters: inOrder('wwwww'), gap: 3, hitPoints: 5 },
  { monsters: inOrder('wwwwrrrwwww'), gap: 2, hitPoints: 10 },
  { monsters: inOrder('wwwrrrrwwgwwwgwww'), gap: 1.6, hitPoints: 16 },
  { monsters: inOrder('rrrrwwgwwwgwwwrrrrwwww'), gap: 1.4, hitPoints: 24 },
  { monsters: inOrder('wwBrrrrwwwgwwwwwrrrrgwwwrrr'), gap: 1.3, hitPoints: 33 },
]

export interface DefenseDifficulty {
  label: string
  /** Of the waves' hit points. */
  strength: number
  /** How much tougher the next wave gets when the last one fell early. */
  growth: number
  /** How much tougher monsters are when all towers are golden. */
  match: number
  /** For one question. */
  seconds: number
  /** On the keyboard; long words may need more. */
  keys: number
}

export const defenseDifficulties = {
  easy: { label: '简单', strength: .6, growth: .8, match: 0.5, seconds: 30, keys: 7 },
  normal: { label: '普通', strength: 1, growth: 1, match: 0, seconds: 20, keys: 8 },
  hard: { label: '困难', strength: 1.25, growth: 1, match: 0, seconds: 15, keys: 9 },
} satisfies Record<string, DefenseDifficulty>

export type DifficultyKey = keyof typeof defenseDifficulties
