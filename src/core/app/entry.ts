import type { LaunchOptions } from './store'

/** Acts on the links through which a signed-in pupil came into the app. */
export interface EntryProcessor {
  onShow(options: LaunchOptions): Promise<unknown>
  resetAccount(): void
}

export const entryProcessor: EntryProcessor = {
  onShow: async () => {},
  resetAccount: () => {},
}
