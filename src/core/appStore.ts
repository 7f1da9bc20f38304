/*
 * Holds the launch and show options, the device snapshot, the remote configuration and the errors
 * of the start. The bootstrap and the configuration each go from idle through loading to ready or
 * error, by a begin, complete or fail action; beginning or completing clears the earlier error.
 * The store checks no order, so callers must call these actions in turn.
 */
import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import type { EntryOptions } from '@/platform/appEvents'
import type { AppConfig } from './config/answers'
import type { DeviceSnapshot } from './config/device'
import { messageOf } from './messageOf'

export type LaunchOptions = Partial<EntryOptions>
type LoadStatus = 'idle' | 'loading' | 'ready' | 'error'

/**
 * Copies only the top level: nested objects stay shared with the caller. Anything but an object,
 * such as undefined, becomes null.
 */
const copyOf = (options: unknown) => typeof options === 'object' && options !== null ? { ...options } as LaunchOptions : null

/** What the start of the app found out. */
export const useAppStore = defineStore('app', {
  state: () => ({
    bootstrapStatus: 'idle' as LoadStatus,
    bootstrapError: '',
    device: null as DeviceSnapshot | null,
    lastLaunchOptions: null as LaunchOptions | null,
    lastShowOptions: null as LaunchOptions | null,
    appConfig: null as AppConfig | null,
    appConfigStatus: 'idle' as LoadStatus,
    appConfigError: '',
    /** Why the server turns every call of this device away, in its own words: the clock is wrong, or the app too old. */
    objection: '',
  }),
  actions: {
    beginBootstrap() {
      this.$patch({ bootstrapStatus: 'loading', bootstrapError: '' })
    },
    recordDevice(device: DeviceSnapshot) {
      // Marked raw so that Vue doesn't make its fields reactive: a new snapshot must replace the
      // old one to be noticed.
      this.device = markRaw(device)
    },
    completeBootstrap(device: DeviceSnapshot) {
      this.recordDevice(device)
      this.$patch({ bootstrapStatus: 'ready', bootstrapError: '' })
    },
    failBootstrap(error: unknown) {
      this.$patch({ bootstrapStatus: 'error', bootstrapError: messageOf(error) })
    },
    recordLaunchOptions(options: unknown) {
      this.lastLaunchOptions = copyOf(options)
    },
    recordShowOptions(options: unknown) {
      this.lastShowOptions = copyOf(options)
    },
    beginAppConfigLoad() {
      this.$patch({ appConfigStatus: 'loading', appConfigError: '' })
    },
    completeAppConfigLoad(config: AppConfig) {
      this.appConfig = markRaw(config)
      this.$patch({ appConfigStatus: 'ready', appConfigError: '' })
    },
    failAppConfigLoad(error: unknown) {
      this.$patch({ appConfigStatus: 'error', appConfigError: messageOf(error) })
    },
  },
})
