/*
 * Gathers the platform calls behind one object whose type is exported along with it. One native
 * bridge, made when the module loads, serves both videos and files, while each call of `recorder`
 * makes a new one. Steps that may wait on the user take `alive`, a callback that is handed on to
 * the permission request and the bridge.
 */
import { createAudioContext } from '@/platform/audio'
import { showModal } from '@/platform/dialogs'
import { chooseVideo } from '@/platform/imageChooser'
import { showPictures } from '@/platform/pictureViewer'
import { canRecord } from '@/platform/recorder/microphone'
import { createNativeFileBridge } from '@/study/attachments/nativeFileBridge'
import { backgroundAudio } from '@/study/audio'
import { ensureMicrophoneOnce } from '@/study/permission'
import { SpeechRecorder } from '@/study/speech/recorder'
import { askSource, pickPhotos, tellLeftOut } from '../upload/pickPhotos'

const bridge = createNativeFileBridge()

const questions = {
  delete: { title: '删除练习', content: '确定要删除这条内容吗？', confirmText: '删除', isDangerous: true },
  submit: { title: '提示', content: '确认上传练习吗？\n只能提交一次，提交后将无法修改。' },
  discard: { title: '放弃录音', content: '确定不要这段录音吗？', cancelText: '继续录音', confirmText: '不要了', isDangerous: true },
}

/** The device's pickers, recorder, player and dialogs, as the hand-in page of free tasks uses them. */
export const customizeMediaRuntime = {
  audio: createAudioContext,
  recorder: () => new SpeechRecorder({ requireMp3: true }),
  async permission(alive: () => boolean): Promise<void> {
    // Asked first, so a device that can't record gets this message and no request for the
    // microphone.
    if (!canRecord()) throw new Error('当前版本暂不支持此设备录音')
    await ensureMicrophoneOnce(alive)
  },
  images: pickPhotos,
  async video(alive: () => boolean) {
    const source = await askSource('拍摄视频')
    // The camera hears, too.
    if (source === 'camera') backgroundAudio.silence()
    const path = await chooseVideo(source)
    // The path is of use only to the bridge, so both cases end alike. Nothing chosen is an error
    // here, not a silent return.
    if (!path || !bridge) throw new Error('未获取到所选视频，请重试')
    return bridge.video(path, alive)
  },
  async files(count: number, alive: () => boolean) {
    if (!bridge) throw new Error('当前版本暂不支持此设备的文件选择')
    return bridge.choose(count, alive)
  },
  preview: showPictures,
  tellLeftOut,
  confirm: async (kind: keyof typeof questions, signal?: AbortSignal): Promise<boolean> => (await showModal({ ...questions[kind], signal })).confirm,
}

export type CustomizeMediaRuntime = typeof customizeMediaRuntime
