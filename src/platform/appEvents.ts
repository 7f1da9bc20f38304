/*
 * Passes app-wide events from whoever emits them to the listeners registered under the same name.
 * Listeners run synchronously, and one that throws doesn't keep the rest from being called: its
 * error goes out as an `error` event.
 */
import type { PageQuery } from './query'

export interface EntryOptions {
  /** Route without a leading slash. */
  path: string
  scene: number
  query: PageQuery
  referrerInfo?: { appId?: string }
}

export interface AppEvents {
  launch(options: EntryOptions): void
  show(): void
  hide(): void
  error(error: unknown): void
  unhandledRejection(event: { reason: unknown }): void
  pageNotFound(event: { path: string, query: PageQuery }): void
  memoryWarning(event: { level?: number }): void
}

/**
 * A name has no set until its first listener registers.
 */
const listeners: { [Name in keyof AppEvents]?: Set<AppEvents[Name]> } = {}

/**
 * Adding the same function twice under one name keeps it once, so either returned function removes
 * it.
 */
export function onApp<Name extends keyof AppEvents>(name: Name, listener: AppEvents[Name]): () => void {
  const set = (listeners[name] ??= new Set() as never) as Set<AppEvents[Name]>
  set.add(listener)
  return () => set.delete(listener)
}

export function emitApp<Name extends keyof AppEvents>(name: Name, ...details: Parameters<AppEvents[Name]>): void {
  // Loops over a copy, so listeners may come and go meanwhile.
  for (const listener of [...listeners[name] ?? []]) {
    try {
      (listener as (...details: unknown[]) => void)(...details)
    }
    catch (error) {
      // A fault in an error listener is only written down: raising it again would go in circles.
      if (name === 'error') console.error(error)
      else emitApp('error', error)
    }
  }
}
