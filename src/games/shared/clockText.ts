/**
 * Turns whole seconds into clock text; padding only widens, so 6000 gives 100:00.
 */
const padded = (number: number, digits: number) => String(number).padStart(digits, '0')

/** Minutes and seconds, such as 01:15. */
export const clockText = (seconds: number, minuteDigits = 2): string => `${padded(Math.floor(seconds / 60), minuteDigits)}:${padded(seconds % 60, 2)}`
