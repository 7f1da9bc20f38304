export interface Letter {
  id: number | string
  /** As it is written. */
  zm: string
  /** A caption inside its cell. */
  label?: string
  /** Stands below its cell. */
  zhi?: string
}

export interface GroupFile { name: string, num: number | string, list?: Letter[], vowel?: GroupFile[] }

export interface AlphabetFile { alphabet: GroupFile[] }
