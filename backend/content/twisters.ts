import { readJson } from './json.ts'
import type { Line } from './texts.ts'

interface Twister { id: number, level: number, title: string, lines: Line[] }

export const twisters: Twister[] = readJson('twisters.json')
