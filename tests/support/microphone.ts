import { fileURLToPath } from 'node:url'
import config from '../../playwright.config.ts'

const voice = fileURLToPath(new URL('./jing-ye-si.wav', import.meta.url))
const { launchOptions } = config.use!

/** A microphone that hears 静夜思, again and again. */
export const microphone = {
  permissions: ['microphone'],
  launchOptions: { ...launchOptions, args: [...launchOptions!.args!, '--use-fake-device-for-media-stream', `--use-file-for-fake-audio-capture=${voice}`] },
}
