/*
 * Serves the diploma texts of the games from JSON files and the pictures of the game hall from a
 * folder.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { defineFamily } from '../family.ts'

/**
 * Called from within the functions below, so a file is read when its function runs, not when this
 * module loads.
 */
const read = (name: string) => JSON.parse(readFileSync(new URL(`awards/${name}.json`, import.meta.url), 'utf8'))

/** What the diplomas of the games say, and the pictures of the game hall. */
export const family = defineFamily({
  files: {
    '/assets/vxbl/json/game_copywriting_yw.json': () => read('words'),
    '/assets/vxbl/json/game_copywriting_defense_yw.json': () => read('defence'),
    '/assets/vxbl/json/polyphone_game_awards.json': () => read('polyphones'),
    '/assets/vxbl/json/chaizi_game_awards.json': () => read('chaizi'),
  },
  folders: { '/assets/vxbl/images/games/': fileURLToPath(new URL('../assets/games', import.meta.url)) },
})
