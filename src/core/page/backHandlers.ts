import type { Page } from '@/platform/page'

type Owner = Pick<Page, 'id'>
interface Entry { owner: Owner, handle: () => unknown, priority: number }

/** Which overlay takes a back press: of the page on top, the one with the highest priority, the latest among equals. */
export class BackHandlerStack {
  private entries: Entry[] = []

  /** `handle` returns false when it does not take the press. */
  add(owner: Owner, handle: () => unknown, priority = 0): () => void {
    const entry = { owner, handle, priority }
    this.entries.push(entry)
    return () => {
      this.entries = this.entries.filter(other => other !== entry)
    }
  }

  back(owner: Owner): boolean {
    let chosen: Entry | undefined
    for (const entry of this.entries) {
      if (entry.owner === owner && entry.priority >= (chosen?.priority ?? -Infinity)) chosen = entry
    }
    return !!chosen && chosen.handle() !== false
  }
}

export const backHandlers = new BackHandlerStack()
