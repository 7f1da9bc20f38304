/** Whether this browser is older than those that the app is built for (vite.config.ts): all of them know this selector. It may do all the same. */
export const isOldBrowser = (): boolean => !CSS.supports('selector(:has(a))')

export const TOO_OLD = '浏览器版本太旧，请更新浏览器后重新打开'

/** Whether it can't run a part of the program, which has come: else the error would begin like that of any request. */
export const isTooOldFor = (error: unknown): boolean => isOldBrowser() && error instanceof Error && !error.message.startsWith('request:fail')
