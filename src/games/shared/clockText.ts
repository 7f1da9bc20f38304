const twoDigits = (number: number) => String(number).padStart(2, '0')

/** Minutes and seconds, such as 01:15. */
export const clockText = (seconds: number): string => `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`
