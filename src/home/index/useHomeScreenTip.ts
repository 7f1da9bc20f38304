import { watch } from 'vue'
import { isForgottenUnvisited } from '@/platform/device'
import { showModal } from '@/platform/dialogs'
import { deviceRecords } from '@/platform/storage'

const TOLD = 'home-screen-told'

/** Tells a family once how the app gets onto the home screen, where nothing that it keeps is deleted. */
export function useHomeScreenTip(isFree: () => boolean): void {
  if (!isForgottenUnvisited() || deviceRecords.get(TOLD)) return
  watch(isFree, (free) => {
    if (!free || deviceRecords.get(TOLD)) return
    deviceRecords.set(TOLD, '1')
    void showModal({
      title: '把 Voxbell 放到主屏幕',
      content: '点浏览器的分享按钮，选“添加到主屏幕”。以后打开更快，还没传完的朗读也不会被系统清掉。',
      showCancel: false,
      confirmText: '知道了',
      isUnasked: true,
    })
  })
}
