/** Lets the device be felt. Apple's browsers can't, which nobody needs to know. */
export const vibrate = (milliseconds = 400): void => void navigator.vibrate?.(milliseconds)

const STRENGTHS = { medium: 20, heavy: 40 }
export type TapStrength = keyof typeof STRENGTHS

/** A short knock. The web knows no strengths, but a longer one feels stronger. */
export const vibrateShort = (strength: TapStrength = 'medium'): void => vibrate(STRENGTHS[strength])
