/** Where a floating advert stands clear of the buttons under a report, and of the last card above them; in design units higher for a second one. */
export const aboveActions = (higher = 0): string => `calc(var(--ways-height) + ${higher}rpx + var(--safe-bottom))`
