import { showToast } from './dialogs'

/** What the pupil reads when a part of the program can't be fetched. */
export const tellNotFetched = (): void => showToast({ title: '网络不太好，请稍后再试' })
