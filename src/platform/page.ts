import type { Component } from 'vue'
import { emitApp } from './appEvents'
import type { PageOptions } from './pageRoutes'
import type { PageQuery } from './query'

export interface PageEvents {
  ready(): void
  show(): void
  hide(): void
  unload(): void
  scroll(top: number): void
}

export interface PageGuard {
  /** A fresh start of the app would end what is being done. */
  holdsWork(): boolean
  /** True when the pupil is asked first; who wants to leave all the same then goes on with `go`. */
  asksFirst(go: () => unknown): boolean
  /** Another page that covers this one would end what is being done, too, such as a recording. */
  endsWhenCovered?(): boolean
}

export interface Page {
  id: number
  route: string
  /** Path with its query, as it was asked for, with a leading slash. */
  fullPath: string
  query: PageQuery
  options: PageOptions
  view: Component
  /** False until its components have been set up. */
  mounted: boolean
  shown: boolean
  /** A fresh start of the app would cost the pupil what is done there. */
  holdsWork?(): boolean
  /** Asks before something is lost that is being done on the page. */
  guard?: PageGuard
  listeners: { [Name in keyof PageEvents]?: Set<PageEvents[Name]> }
}

/** A fresh start of the app would cost the pupil something that is done on the page. */
export const hasWork = (page: Page): boolean => !!page.holdsWork?.() || !!page.guard?.holdsWork()

export function onPage<Name extends keyof PageEvents>(page: Page, name: Name, listener: PageEvents[Name]): () => void {
  const listeners = (page.listeners[name] ??= new Set() as never) as Set<PageEvents[Name]>
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function emitPage<Name extends keyof PageEvents>(page: Page, name: Name, ...details: Parameters<PageEvents[Name]>): void {
  for (const listener of [...page.listeners[name] ?? []]) {
    try {
      (listener as (...details: unknown[]) => void)(...details)
    }
    catch (error) {
      // One page's fault must not stop the move that told it.
      emitApp('error', error)
    }
  }
}
