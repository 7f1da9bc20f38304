export { saveImageToAlbum } from './album'
export { CancelToken } from './cancelToken'
export { DEFAULT_AVATAR_URL, loadAvatarPath, loadImageInfoPath, posterExportSize, posterMediaActions } from './media'
export { awaitPosterStep, awaitSystemCall, SaveCancelledError } from './steps'
