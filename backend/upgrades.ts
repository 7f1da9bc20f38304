import { takeOverCostumes } from './accounts.ts'
import { takeOverFiles } from './earlierFiles.ts'
import { takeOverLevelTasks } from './homework/levels.ts'
import { takeOverHandIns, takeOverMissedWords } from './homework/records.ts'
import { takeOverMistakeBooks } from './literacy/mistakes.ts'
import { takeOverWords } from './literacy/wordRecords.ts'
import { takeOverLikes } from './reading/likes.ts'
import { takeOverReadings, takeOverUnitReadings } from './reading/store.ts'
import type { World } from './world.ts'

/** What former versions stored is brought up to date by these, one after the other. New ones come at the end: the database knows how many it has had. */
const steps: ((world: World) => void)[] = [
  (world) => {
    if (!takeOverFiles(world)) return
    takeOverReadings(world)
    takeOverLikes(world)
  },
  takeOverMistakeBooks,
  takeOverLevelTasks,
  takeOverHandIns,
  (world) => {
    takeOverWords(world)
    takeOverMissedWords(world)
  },
  takeOverCostumes,
  takeOverUnitReadings,
]

/** All steps together, or none. */
export function upgrade(world: World): void {
  const { database } = world.store
  world.store.together(() => {
    const [{ user_version: done }] = database.pragma('user_version') as [{ user_version: number }]
    for (const step of steps.slice(done)) step(world)
    if (done < steps.length) database.exec(`PRAGMA user_version = ${steps.length}`)
  })
}
