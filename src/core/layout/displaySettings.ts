/*
 * Decides between the tablet layout and the large phone layout, and remembers the pupil's choice
 * in storage. initialize reads the device and the stored size; chooseSize changes both state and
 * storage, then relaunches the user page.
 */
import { defineStore } from 'pinia'
import { showActionSheet, showToast } from '@/platform/dialogs'
import { readWindowInfo } from '../config/device'
import { appRouter } from '../router/router'
import { storage } from '../services'

type PageSize = 'small' | 'large'

const KEY = 'pad_display_size'
const TABLET_FROM = 600

/** Tablets show everything in fixed, calm sizes unless the pupil prefers the large phone layout. */
export const useDisplaySettingsStore = defineStore('display-settings', {
  state: () => ({ isPadDevice: false, size: 'small' as PageSize, switching: false }),
  getters: {
    padEnabled: (state): boolean => state.isPadDevice && state.size === 'small',
  },
  actions: {
    updateDevice(force = true) {
      const { screenWidth = 0, screenHeight = 0 } = readWindowInfo(force)
      // The shorter side decides, so turning the device changes nothing: 1024 by 768 gives 768, a
      // tablet; 932 by 430 gives 430, a phone.
      this.isPadDevice = Math.min(screenWidth, screenHeight) >= TABLET_FROM
    },
    initialize() {
      this.updateDevice()
      this.size = storage.getRaw(KEY) === 'large' ? 'large' : 'small'
    },
    async chooseSize() {
      if (!this.isPadDevice || this.switching) return
      this.switching = true
      const previous = this.size
      try {
        // The order must match that of the sheet: index 0 is '大', thus 'large'.
        const size = ([ 'large', 'small' ] as const)[await showActionSheet(['大', '小'])]
        if (!size || size === previous) return
        storage.setRaw(KEY, size)
        this.size = size
        // Repeatable: who doesn't like the other size changes it back at once.
        const { status } = await appRouter.navigate('reLaunch', { url: '/pages/user/index' }, { repeatable: true })
        // An unsuccessful status becomes an exception, so that the catch puts the previous size
        // back in state and storage.
        if (status !== 'success') throw new Error(status)
      }
      catch {
        this.restoreSize(previous)
        showToast({ title: '切换失败，请重试' })
      }
      finally {
        this.switching = false
      }
    },
    restoreSize(size: PageSize) {
      this.size = size
      storage.setRaw(KEY, size)
    },
  },
})
