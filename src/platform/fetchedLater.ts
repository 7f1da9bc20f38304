import { type Component, defineAsyncComponent } from 'vue'
import { takeNewVersionWith } from './newVersion'
import { tellNotFetched } from './notFetched'
import { pageStack } from './pages'
import { partInTime } from './parts'

/** What the page in view lacks may only be there in a newer version of the app: then it begins anew, unless that would cost the pupil something. */
export async function renewOpenPage(): Promise<void> {
  const page = pageStack.value.at(-1)
  if (page) await takeNewVersionWith(page.fullPath, pageStack.value)
}

/** For a tap on the page in view that asked for a part which couldn't be fetched. */
export async function answerMissingPart(cause?: unknown): Promise<void> {
  await renewOpenPage()
  tellNotFetched(cause)
}

/** The next moment at which another try may succeed: the network is back, or the pupil taps again. */
function atNextChance(task: () => void): void {
  const over = new AbortController()
  const run = () => {
    over.abort()
    task()
  }
  addEventListener('online', run, { signal: over.signal })
  addEventListener('click', run, { signal: over.signal, capture: true })
}

/** A part of a page that is fetched when it is first needed. Without a network it says so, and comes as soon as it can. */
export function fetchedLater<Part extends Component>(fetchPart: () => Promise<{ default: Part }>): Part {
  return defineAsyncComponent({
    loader: () => partInTime(fetchPart()),
    async onError(error, retry) {
      await answerMissingPart(error)
      atNextChance(retry)
    },
  }) as Part
}

/** A part that works unseen: when it can't be fetched yet, nobody has to know, but it has to come. */
export async function fetchQuietly<Part>(fetchPart: () => Promise<Part>): Promise<Part> {
  try {
    return await fetchPart()
  }
  catch {
    await new Promise<void>(atNextChance)
    return fetchQuietly(fetchPart)
  }
}
