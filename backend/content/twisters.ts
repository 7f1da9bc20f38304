/*
 * Loads the tongue twisters and gives each an empty list of earlier wordings unless its entry
 * brings one.
 */
import { readJson } from './json.ts'
import type { Line, Text } from './texts.ts'

interface Twister extends Pick<Text, 'earlier'> { id: number, level: number, title: string, lines: Line[] }

export const twisters = (readJson('twisters.json') as (Omit<Twister, 'earlier'> & Partial<Twister>)[]).map((twister): Twister => ({ earlier: [], ...twister }))
