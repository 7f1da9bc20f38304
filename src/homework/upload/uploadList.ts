import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { isCancellation } from '@/core/share/runtime'
import { removeFile } from '@/platform/files'
import { Draft } from '@/study/drafts/draft'
import { type HomeworkFile, type HomeworkFiles, isSmall, keptFile, sendFile, stopFile } from '@/study/outbox/homeworkFiles'

interface Kind<Item> {
  /** In the draft of the whole homework. */
  folder: string
  /** Later items have higher ids, also after a reload: in that order the draft gives them back. */
  idOf(item: Item): string
  /** What the pupil reads when something couldn't be sent. */
  failure: string
}

/** One kind of things that a pupil puts on the page of a homework. Each is kept on the device, and in the storage before the class gets it. */
export function createUploadList<Item extends HomeworkFile>({ folder, idOf, failure }: Kind<Item>) {
  const idInDraft = (item: Item) => folder + idOf(item)
  let homework = ''
  let draft: Draft<Item> | undefined

  const list = shallowReactive({
    items: [] as Item[],
    failure,
    get unsent(): Item[] { return list.items.filter(({ url }) => !url) },
    /** What is worth another try. */
    get due(): Item[] { return list.unsent.filter(({ isRefused }) => !isRefused) },
    /** Something is too large to be handed in before the storage has it. */
    get mustWait(): boolean { return list.unsent.some(item => !isSmall(item)) },

    /** Shows what the pupil left at the place of the homework, as soon as it is this window's `turn`. */
    async open(place: string, turn: Promise<unknown>): Promise<void> {
      homework = place
      const mine = draft = new Draft(place + folder)
      await turn
      const earlier = await mine.pieces()
      if (draft !== mine) return
      // What was added meanwhile is in the draft, too.
      const known = list.items.map(idOf)
      list.items = [...earlier.filter(item => !known.includes(idOf(item))).map(item => keptFile(place + idInDraft(item), item)), ...list.items]
    },

    add(items: Item[]): Item[] {
      const added = items.map(item => shallowReactive(item))
      list.items = [...list.items, ...added]
      return added
    },

    /** Writes them down on the device. */
    async keep(items: Item[]): Promise<void> {
      await Promise.all(items.map(item => draft?.keep(idOf(item), item)))
    },

    /** Whether all of them have arrived, but for those that were removed meanwhile. The others stay. */
    async send(items: Item[]): Promise<boolean> {
      const outcomes = await Promise.allSettled(items.map(item => sendFile(homework, idInDraft(item), item)))
      return outcomes.every(outcome => outcome.status === 'fulfilled' || isCancellation(messageOf(outcome.reason)))
    },

    /** Nothing is deleted from the storage. */
    remove(item: Item): void {
      list.items = list.items.filter(other => other !== item)
      drop(item)
      void draft?.remove(idOf(item))
    },

    /** As they are handed in. What the storage doesn't have yet is named by its id in the draft, and so are the `files` that are still to be sent. */
    parcel(): { items: Item[], files: HomeworkFiles } {
      return {
        items: list.items.map(item => ({ ...item, url: item.url || idInDraft(item) })),
        files: new Map(list.unsent.map(item => [idInDraft(item), item])),
      }
    },

    /** Ends with its page or its pupil; the draft stays. What was handed in goes on its way, and needs its files until the storage has them. */
    clear(isHandedIn: boolean): void {
      for (const item of list.items) if (item.url || !isHandedIn) drop(item)
      list.items = []
      draft = undefined
    },
  })

  function drop(item: Item): void {
    stopFile(item)
    removeFile(item.tempPath ?? '')
  }

  return list
}

export type UploadList<Item extends HomeworkFile = HomeworkFile> = ReturnType<typeof createUploadList<Item>>
