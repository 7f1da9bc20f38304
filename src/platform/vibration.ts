/** Lets the device be felt. Apple's browsers can't, which nobody needs to know. */
export const vibrate = (milliseconds = 400): void => void navigator.vibrate?.(milliseconds)
