/*
 * Opens the teachers' mini program at its index page with the caller's `extraData`, and leaves a
 * failed opening to the caller as a rejected promise.
 */
import { miniPrograms } from '@/core/config/settings'
import { WeChatBridge } from '@/core/external/bridge'

/** Our mini program for teachers. */
export const TeacherAppOpener = {
  open: (extraData: Record<string, unknown> = {}): Promise<void> =>
    WeChatBridge.openMiniProgram({ appId: miniPrograms.teacher.appId, path: '/pages/index/index', extraData, allowFullScreen: true }),
}
