import { join } from 'node:path'
import { Accounts } from './accounts.ts'
import { BlobStore } from './blobs.ts'
import { Controls } from './controls.ts'
import { BLOBS, DATABASE } from './dataFolder.ts'
import { readSecret } from './secret.ts'
import { Store } from './store.ts'

/** What the handlers share. */
export interface World {
  /** Folder of everything that is remembered. */
  data: string
  store: Store
  blobs: BlobStore
  accounts: Accounts
  /** Seals what only this server may have given out. */
  secret: string
  /** The speech service runs here, so what it heard is known. */
  hearsReadings: boolean
  /** Hears, a line each, what the app reports and what is refused. */
  tell(line: string): void
  /** Only while the test controls are on. */
  controls: Controls | null
  /** Address of this server as the app sees it, for links in answers. */
  origin: string
}

export function createWorld(data: string, withControls: boolean): World {
  const store = new Store(join(data, DATABASE))
  const world: World = {
    data,
    store,
    blobs: new BlobStore(join(data, BLOBS)),
    accounts: new Accounts(store, () => world.origin),
    secret: readSecret(data),
    hearsReadings: true,
    tell() {},
    controls: withControls ? new Controls() : null,
    origin: '',
  }
  return world
}
