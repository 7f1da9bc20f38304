const UNIT = /(-?[\d.]+)rpx\b/g

/** Sizes that scale with the screen on phones and are fixed in the tablet layout. */
export function rpxToPadCalc(text: string): string {
  return text.replace(UNIT, (_, size: string) => {
    const units = Number(size)
    return `calc(var(--pad-metric, 0) * ${Math.round(units * 0.6)}px + var(--phone-metric, 1) * ${units}rpx)`
  })
}

export function padStyle<Style>(style: Style): Style {
  if (typeof style === 'string') return rpxToPadCalc(style) as Style
  if (typeof style !== 'object' || style === null) return style
  return Object.fromEntries(Object.entries(style).map(([name, value]) => [name, typeof value === 'string' ? rpxToPadCalc(value) : value])) as Style
}
