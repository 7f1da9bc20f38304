export interface ExtendableEvent extends Event { waitUntil(work: Promise<unknown>): void }

interface WorkerEvents {
  install: ExtendableEvent
  activate: ExtendableEvent
  message: ExtendableEvent & MessageEvent
}

/** What surrounds a service worker. TypeScript knows either that or a page's window. */
export const scope = globalThis as unknown as {
  addEventListener<Name extends keyof WorkerEvents>(name: Name, listener: (event: WorkerEvents[Name]) => void): void
  skipWaiting(): Promise<void>
  clients: {
    claim(): Promise<void>
    matchAll(options: { type: 'window', includeUncontrolled: true }): Promise<unknown[]>
  }
}
