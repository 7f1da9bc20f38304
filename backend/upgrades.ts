import { takeOverCostumes } from './accounts.ts'
import { hasFiles, takeOverFiles } from './earlierFiles.ts'
import { takeOverLevelTasks } from './homework/levels.ts'
import { takeOverHandIns, takeOverMissedWords } from './homework/records.ts'
import { takeOverMistakeBooks } from './literacy/mistakes.ts'
import { takeOverWords } from './literacy/wordRecords.ts'
import { keepRunningContests } from './programmes/poem-challenge.ts'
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
  keepRunningContests,
]

/** To a new folder all steps are still to come, too. */
const hasData = (world: World) => !world.store.isNew || hasFiles(world)

/** All steps together, or none. */
export function upgrade(world: World): void {
  const { database } = world.store
  world.store.together(() => {
    const [{ user_version: done }] = database.pragma('user_version') as [{ user_version: number }]
    // Meanwhile nobody is answered, and whoever thinks that it hangs may start another one, or end this one.
    if (done < steps.length && hasData(world)) console.log('Bringing the data of an earlier version up to date. With what a whole school has done in a year this may take some minutes.')
    for (const step of steps.slice(done)) step(world)
    if (done < steps.length) database.exec(`PRAGMA user_version = ${steps.length}`)
  })
}
