import { shallowReactive } from 'vue'
import { claimed } from '@/platform/claim'
import { removeFile } from '@/platform/files'
import { Draft } from '@/study/drafts/draft'
import { type HomeworkFile, type HomeworkFiles, keptFile, sendFile } from '@/study/outbox/homeworkFiles'
import type { Transfers } from '@/study/outbox/transfers'

interface Kind<Item> {
  /** In the draft of the whole homework. */
  folder: string
  /** Later items have higher ids, also after a reload: in that order the draft gives them back. */
  idOf(item: Item): string
  /** The page goes on showing or playing the file of an item that is in the storage: from there it would come back over the same line. */
  isUsedHere(item: Item): boolean
  /** Only what the storage has can be handed in. Other things follow by themselves. */
  mustArrive: boolean
  /** What the pupil reads when something couldn't be sent. */
  failure: string
}

/** One kind of things that a pupil puts on the page of a homework. Each is kept on the device, and in the storage before the class gets it. */
export function createUploadList<Item extends HomeworkFile>({ folder, idOf, isUsedHere, mustArrive, failure }: Kind<Item>) {
  const idInDraft = (item: Item) => folder + idOf(item)
  let draft: Draft<Item> | undefined
  /** Each item is sent once at a time, whoever asks for it. */
  const underWay = shallowReactive(new Map<Item, Promise<void>>())

  async function take(item: Item, transfers: Pick<Transfers, 'send'>): Promise<void> {
    await sendFile(item, transfers)
    if (!isUsedHere(item)) {
      removeFile(item.tempPath!)
      item.tempPath = ''
    }
    // A window that stood still hears only now that another one has the homework, and may have removed the item.
    await claimed()
    void draft?.keep(idOf(item), item)
  }

  const list = shallowReactive({
    items: [] as Item[],
    mustArrive,
    failure,
    /** The device couldn't keep everything: what the storage doesn't have ends with the page. */
    isOnlyHere: false,
    get isSending(): boolean { return underWay.size > 0 },
    get unsent(): Item[] { return list.items.filter(({ url }) => !url) },

    /** Shows what the pupil left at this place, as soon as it is this window's `turn`. */
    async open(place: string, turn: Promise<unknown>): Promise<void> {
      const mine = draft = new Draft(place + folder)
      await turn
      const earlier = await mine.pieces()
      if (draft !== mine) return
      // What was added meanwhile is in the draft, too.
      const known = list.items.map(idOf)
      list.items = [...earlier.filter(item => !known.includes(idOf(item))).map(item => keptFile(idInDraft(item), item)), ...list.items]
    },

    add(items: Item[]): Item[] {
      const added = items.map(item => shallowReactive(item))
      list.items = [...list.items, ...added]
      return added
    },

    /** Writes them down on the device. */
    async keep(items: Item[]): Promise<void> {
      const mine = draft
      const outcomes = await Promise.all(items.map(item => mine?.keep(idOf(item), item)))
      if (outcomes.includes(false) && draft === mine) list.isOnlyHere = true
    },

    /** Resolves with the reasons of those that failed. They stay, for the camera of a browser leaves no copy. */
    async send(items: Item[], transfers: Pick<Transfers, 'send'>): Promise<unknown[]> {
      const outcomes = await Promise.allSettled(items.map((item) => {
        const sending = underWay.get(item) ?? take(item, transfers).finally(() => underWay.delete(item))
        underWay.set(item, sending)
        return sending
      }))
      return outcomes.flatMap(outcome => outcome.status === 'rejected' ? [outcome.reason] : [])
    },

    /** Nothing is deleted from the storage. */
    remove(item: Item): void {
      list.items = list.items.filter(other => other !== item)
      void draft?.remove(idOf(item))
      removeFile(item.tempPath ?? '')
    },

    /** As they are handed in. What the storage doesn't have yet is named by its id in the draft, and so are the `files` that are still to be sent. */
    parcel(): { items: Item[], files: HomeworkFiles } {
      return {
        items: list.items.map(item => ({ ...item, url: item.url || idInDraft(item) })),
        files: new Map(list.unsent.map(item => [idInDraft(item), item])),
      }
    },

    /** Ends with its page or its pupil; the draft stays. What was handed in needs its files until the storage has them. */
    clear(isHandedIn: boolean): void {
      for (const { url, tempPath = '' } of list.items) if (url || !isHandedIn) removeFile(tempPath)
      Object.assign(list, { items: [], isOnlyHere: false })
      draft = undefined
    },
  })
  return list
}

export type UploadList<Item extends HomeworkFile = HomeworkFile> = ReturnType<typeof createUploadList<Item>>
