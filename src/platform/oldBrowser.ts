/** Whether this browser is older than those that the app is built for (vite.config.ts): all of them know this selector. It may do all the same. */
export const isOldBrowser = (): boolean => !CSS.supports('selector(:has(a))')

export const TOO_OLD = '浏览器版本太旧，请更新浏览器后重新打开'

/** What the browser says of itself: of a fault in the program, or of what is beyond it. */
export const isBrowsersOwn = (error: unknown): boolean => [DOMException, TypeError, SyntaxError, ReferenceError].some(kind => error instanceof kind)

/** Whether the browser can't run the program, or a part of it that has come. */
export const isTooOldFor = (error: unknown): boolean => isOldBrowser() && isBrowsersOwn(error)
