import { type FileSize, pixelRatio } from '@/platform/canvas'
import { writeClipboard } from '@/platform/clipboard'
import { getImageInfo } from '@/platform/images'
import { urlBases } from '../config/settings'
import { isMessagingDefaultAvatar } from '../profile/avatar'
import type { Cancellable } from '../step/awaitStep'
import { saveImageToAlbum } from './album'
import { awaitPosterStep, SaveCancelledError } from './steps'

export const DEFAULT_AVATAR_URL = `${urlBases.cos}/yw-static/images/default_user_logo.png`

const LEGACY_DEFAULT = '/images/default_user_logo.png'
const POSTER_WIDTH = 250

export const posterMediaActions = {
  async save(file: string | string[], token: Cancellable): Promise<void> {
    if (!await saveImageToAlbum(file, () => !token.cancelled, token)) throw new SaveCancelledError()
  },
  copy: (text: string, token?: Cancellable): Promise<void> =>
    awaitPosterStep((resolve, reject) => void writeClipboard(text).then(resolve, reject), token),
}

/** Local path of a picture, ready to be drawn. */
export const loadImageInfoPath = (source: string, token?: Cancellable): Promise<string> =>
  awaitPosterStep((resolve, reject) => void getImageInfo(source).then(({ path }) => resolve(path), reject), token)

/** Local path of the avatar, or of the default one when there is none that can be drawn. */
export async function loadAvatarPath(avatar: unknown, token?: Cancellable): Promise<string> {
  const given = typeof avatar === 'string' ? avatar.trim() : ''
  const usable = given && given !== LEGACY_DEFAULT && !given.includes('../') && !isMessagingDefaultAvatar(given)
  if (!usable) return loadImageInfoPath(DEFAULT_AVATAR_URL, token)
  try {
    return await loadImageInfoPath(given, token)
  }
  catch (error) {
    if (token?.cancelled || given === DEFAULT_AVATAR_URL) throw error
    return loadImageInfoPath(DEFAULT_AVATAR_URL, token)
  }
}

/** All posters are equally wide, whatever units they are drawn in. */
export function posterExportSize(width: number, height: number, ratio = pixelRatio()): FileSize {
  const destWidth = Math.round(POSTER_WIDTH * (ratio > 0 && Number.isFinite(ratio) ? ratio : 1))
  return { destWidth, destHeight: Math.round(height / width * destWidth) }
}
