import { claim } from '@/platform/claim'
import { database } from '@/platform/database'
import { Draft, placeOfReadings } from '../drafts/draft'
import type { Paper } from './paper'
import { Reading, type ReadingTools } from './reading'

/** A half-read text greets its pupil for so long. */
const A_FEW_DAYS = 3 * 24 * 60 * 60 * 1000

const PAPER = 'paper'

/** A reading that this window has in hand. */
interface Held {
  reading: Promise<Reading>
  /** How often it was asked for. */
  visits: number
}

/** Finds the one reading of each place. A place says whose reading it is, of which text, and for whom. */
export class Readings {
  private held = new Map<string, Held>()

  constructor(private tools: ReadingTools) {}

  at(place: string): Promise<Reading> {
    const held = this.held.get(place) ?? { reading: this.open(place), visits: 0 }
    held.visits++
    this.held.set(place, held)
    return held.reading
  }

  /** App or network are back, or the session has ended: whatever this window has in hand goes on, with a page or without one, or rests. */
  wake(): void {
    for (const { reading } of this.held.values()) void reading.then(found => found.goOn())
  }

  /** The pupil is back: so does what the device has kept. To look at all of it takes a cheap phone too long for each unlocking. */
  async wakeAll(): Promise<void> {
    this.wake()
    const userid = this.tools.user()?.userid
    const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
    for (const key of kept) {
      const place = key.slice(0, -`${PAPER}/`.length)
      if (!this.held.has(place)) void this.at(place).then(found => found.goOn())
    }
  }

  private async open(place: string): Promise<Reading> {
    const draft = new Draft<Paper>(place, A_FEW_DAYS)
    // If another window has it, this one's lasts as long as its window.
    const giveBack = await claim(place).catch(() => undefined)
    const paper = giveBack && await draft.first()

    let newest = paper
    /** False on a full device. */
    let isKept = !!giveBack
    let isWritten = true
    let writing = Promise.resolve()
    const write = async () => {
      isWritten = true
      if (newest) isKept = await draft.keep(PAPER, newest)
      else await draft.remove(PAPER)
    }
    return new Reading(this.tools, {
      paper,
      keep(changed) {
        newest = changed
        // One after the other, so that the newest stays.
        if (giveBack && isWritten) writing = writing.then(write)
        isWritten = false
      },
      rested: async (reading) => {
        const held = this.held.get(place)
        const visits = held?.visits
        await writing
        if (!reading.isIdle || held?.visits !== visits || newest && !isKept) return
        this.held.delete(place)
        giveBack?.()
      },
    })
  }
}
