/*
 * Holds the shared state of consent and of the running app, which PrivacyGate and RuntimeServices
 * write through these actions. The privacy store keeps launch options until the services can
 * start; the runtime store keeps visibility, network and font results.
 */
import { defineStore } from 'pinia'
import type { LaunchOptions } from '../appStore'
import { messageOf } from '../messageOf'

export const usePrivacyStore = defineStore('privacy', {
  state: () => ({ runtimeAllowed: false, servicesInitialized: false, launchOptions: null as LaunchOptions | null }),
  actions: {
    restore(allowed: boolean) {
      this.runtimeAllowed = allowed
    },
    rememberLaunchOptions(options: unknown) {
      // Keeps a shallow copy, so replacing a field of the caller's object later does not change
      // it; a value that is no object becomes null.
      this.launchOptions = typeof options === 'object' && options !== null ? { ...options } : null
    },
    authorize() {
      this.runtimeAllowed = true
    },
    markServicesInitialized() {
      this.servicesInitialized = true
    },
    clearLaunchOptions() {
      this.launchOptions = null
    },
  },
})

export const useRuntimeStore = defineStore('runtime', {
  state: () => ({ initialized: false, foreground: false, isConnected: true, networkType: 'unknown', fontReady: false, fontError: '' }),
  actions: {
    markInitialized() {
      this.initialized = true
    },
    setForeground(flag: boolean) {
      this.foreground = flag
    },
    setNetwork(connected: boolean, type: string) {
      // An empty type is stored as 'unknown'.
      this.$patch({ isConnected: connected, networkType: type || 'unknown' })
    },
    setFontReady() {
      this.$patch({ fontReady: true, fontError: '' })
    },
    setFontError(error: unknown) {
      this.$patch({ fontReady: false, fontError: messageOf(error) })
    },
  },
})
