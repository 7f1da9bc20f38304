import { shallowReactive } from 'vue'
import { claim, claimed, onPassedOn, passOn } from '@/platform/claim'
import { database } from '@/platform/database'
import { guardWork } from '@/platform/newVersion'
import { Draft, placeOfReadings } from '../drafts/draft'
import { isPending, isTooWeak, newestPart, type Paper } from './paper'
import { Reading, type ReadingTools } from './reading'
import { writings } from './writings'

/** A half-read text greets its pupil for so long. */
const A_FEW_DAYS = 3 * 24 * 60 * 60 * 1000

const PAPER = 'paper'

/** What waits for its score or for a class is kept as long as everything else, and so is half-read homework. False on a full device. */
const writeDown = (place: string, paper: Paper): Promise<boolean> =>
  new Draft<Paper>(place).keepShared(PAPER, paper, isPending(paper) || paper.passMark ? undefined : A_FEW_DAYS)

/** A reading that belongs to this window. */
interface Held {
  reading: Promise<Reading>
  /** How often it was asked for. */
  visits: number
}

/** Finds the one reading of each place. A place says whose reading it is, of which text, and for whom. */
export class Readings {
  /** What stands here is ours. Everything else lies on the device, or another window has it in hand. */
  private held = new Map<string, Held>()
  /** What a full device doesn't take in. */
  private unkept = shallowReactive(new Map<string, Paper>())

  constructor(private tools: ReadingTools, private windows = { claim, claimed, passOn, onPassedOn }) {
    // The app mustn't end itself for a newer version. What nobody waits for would keep it old as long as its page is open.
    guardWork(() => [...this.unkept.values()].some(isPending))
    windows.onPassedOn<Paper>((place, paper) => void this.held.get(place)?.reading.then(found => found.inherit(paper)))
  }

  /** A window that stood still hears only now of what another one has taken. */
  async hearOfLosses(): Promise<void> {
    await this.windows.claimed()
  }

  /** The reading ends with the app. */
  isOnlyHere(place: string): boolean {
    return this.unkept.has(place)
  }

  /** For a page in view: the reading goes on there, also if another window had it. */
  at(place: string): Promise<Reading> {
    const held = this.held.get(place) ?? this.open(place)
    held.visits++
    return held.reading
  }

  /** What was read of a text that has another one in its place now goes on by itself: the pupil may read the new one at once. */
  async adopt(paper: Paper): Promise<void> {
    if (!isPending(paper)) return
    const part = newestPart(paper)!
    // Whatever begins with a place belongs to it, so this one begins like no page's.
    const place = `${placeOfReadings(paper.userid)}former/${part.key}/`
    // Nobody can tap for it any more.
    const left = { ...paper, isFormer: true, isSeen: isTooWeak(paper) }
    // First of all, for what stands at the old place is about to go.
    await writeDown(place, left)
    const reading = await this.at(place)
    // A full device has kept nothing.
    reading.takeOver(left)
    await reading.goOn()
  }

  /** App or network are back, or the session has ended: whatever this window has in hand goes on, with a page or without one, or rests. */
  async wake(): Promise<void> {
    await this.hearOfLosses()
    for (const [place, { reading }] of this.held) {
      void reading.then((found) => {
        // There may be room by now.
        if (this.unkept.has(place)) found.write()
        void found.goOn()
      })
    }
  }

  /** The pupil is back: so does what the device has kept, unless another window has it. To look at all of it takes a cheap phone too long for each unlocking. */
  async wakeAll(): Promise<void> {
    void this.wake()
    const userid = this.tools.user()?.userid
    const kept = userid ? await database.keys(placeOfReadings(userid)).catch(() => []) : []
    const taken = await this.windows.claimed()
    for (const key of kept) {
      const place = key.slice(0, -`${PAPER}/`.length)
      if (!this.held.has(place) && !taken.has(place)) void this.at(place).then(found => found.goOn())
    }
  }

  private open(place: string): Held {
    const held: Held = { reading: this.read(place, () => this.held.get(place) === held), visits: 0 }
    this.held.set(place, held)
    return held
  }

  private async read(place: string, isOurs: () => boolean): Promise<Reading> {
    const draft = new Draft<Paper>(place)
    const giveBack = await this.windows.claim(place, () => {
      if (!isOurs()) return
      const { reading } = this.held.get(place)!
      // First of all: whoever asks now must get what the other window has written down.
      this.held.delete(place)
      this.unkept.delete(place)
      void reading.then(lost => lost.letGo())
    })
    const paper = await draft.first()

    let newest = paper
    let isWritten = true
    let writing = Promise.resolve()
    const write = async () => {
      // Whoever stood still until now mustn't write over what another window has read since.
      await this.hearOfLosses()
      isWritten = true
      if (isOurs()) {
        const written = newest
        const isRefused = !!written && !await writeDown(place, written)
        if (!written) await draft.remove(PAPER)
        if (isRefused && isOurs()) this.unkept.set(place, written)
        else this.unkept.delete(place)
        writings.value++
      }
      // Whoever has taken it meanwhile has read what was written down before.
      if (!isOurs() && newest) this.windows.passOn(place, newest)
    }
    return new Reading(this.tools, {
      paper,
      keep(changed) {
        newest = changed
        // One after the other, so that the newest stays.
        if (isWritten) writing = writing.then(write)
        isWritten = false
      },
      rested: async (reading) => {
        const visits = this.held.get(place)?.visits
        await writing
        if (!isOurs() || !reading.isIdle || this.held.get(place)!.visits !== visits || this.unkept.has(place)) return
        this.held.delete(place)
        giveBack()
      },
    })
  }
}
