/** Whether this browser is older than those that the app is built for (vite.config.ts): all of them know this selector. It may do all the same. */
export const isOldBrowser = (): boolean => !CSS.supports('selector(:has(a))')
