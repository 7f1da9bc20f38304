/*
 * Prepares what a poster needs around its drawing: pictures and avatars as loaded images, the
 * export size, and the actions for saving and copying. A picture passes through two steps, first
 * to a local path and then to an image element, and both end early when the token is cancelled. An
 * avatar that can't be used or fetched gives way to the default one.
 */
import { type FileSize, pixelRatio } from '@/platform/canvas'
import { writeClipboard } from '@/platform/clipboard'
import { getImageInfo, loadImage } from '@/platform/images'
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
    // A false result becomes a cancellation here, so callers also get `SaveCancelledError` when
    // another save is still running or permission was denied.
    if (!await saveImageToAlbum(file, () => !token.cancelled, token)) throw new SaveCancelledError()
  },
  copy: (text: string, token?: Cancellable): Promise<void> => awaitPosterStep(() => writeClipboard(text), token),
}

/** Local path of a picture, ready to be drawn. */
const loadImageInfoPath = async (source: string, token?: Cancellable): Promise<string> =>
  (await awaitPosterStep(() => getImageInfo(source), token)).path

/** Local path of the avatar, or of the default one when there is none that can be drawn. */
export async function loadAvatarPath(avatar: unknown, token?: Cancellable): Promise<string> {
  const given = typeof avatar === 'string' ? avatar.trim() : ''
  // Blank values, the old default path, paths that climb up a directory and the messaging default
  // go straight to our own default, without a failed request first.
  const usable = given && given !== LEGACY_DEFAULT && !given.includes('../') && !isMessagingDefaultAvatar(given)
  if (!usable) return loadImageInfoPath(DEFAULT_AVATAR_URL, token)
  try {
    return await loadImageInfoPath(given, token)
  }
  catch (error) {
    // No second attempt after a cancellation, nor when the default itself has just failed.
    if (token?.cancelled || given === DEFAULT_AVATAR_URL) throw error
    return loadImageInfoPath(DEFAULT_AVATAR_URL, token)
  }
}

async function drawable(path: Promise<string>, token?: Cancellable): Promise<HTMLImageElement> {
  const file = await path
  return awaitPosterStep(() => loadImage(file), token)
}

/** What a poster is drawn with. */
export const loadPicture = (source: string, token?: Cancellable) => drawable(loadImageInfoPath(source, token), token)
export const loadAvatar = (avatar: unknown, token?: Cancellable) => drawable(loadAvatarPath(avatar, token), token)

/** All posters are equally wide, whatever units they are drawn in. */
export function posterExportSize(width: number, height: number, ratio = pixelRatio()): FileSize {
  // A ratio of 3 gives 750, while 0, NaN or infinity count as 1 and give 250. The height follows
  // from the rounded width: 405 / 250 * 750 is 1215.
  const destWidth = Math.round(POSTER_WIDTH * (ratio > 0 && Number.isFinite(ratio) ? ratio : 1))
  return { destWidth, destHeight: Math.round(height / width * destWidth) }
}
