import { readonly, shallowRef, watch } from 'vue'
import { isForgottenUnvisited } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import { deviceRecords } from '@/platform/storage'

const TOLD = 'home-screen-told'

/** Tells a family once how the app gets onto the home screen, where nothing that it keeps is deleted. The returned value is true while they read it. */
export function useHomeScreenTip(isFree: () => boolean) {
  const isOpen = shallowRef(false)
  watch(isFree, async (free) => {
    if (!free || !isForgottenUnvisited() || deviceRecords.get(TOLD)) return
    deviceRecords.set(TOLD, '1')
    isOpen.value = true
    await showModal({
      title: '把 Voxbell 放到主屏幕',
      content: '点浏览器的分享按钮，选“添加到主屏幕”。以后打开更快，还没传完的朗读也不会被系统清掉。',
      showCancel: false,
      confirmText: '知道了',
      isUnasked: true,
    })
    isOpen.value = false
  })
  return readonly(isOpen)
}
