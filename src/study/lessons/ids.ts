/** The whole numbers above 0 of a list, or of a text separated by commas; each once, in their order. */
export function uniquePositiveIds(value: unknown): number[] {
  const items: unknown[] = Array.isArray(value) ? value : typeof value === 'string' ? value.split(',') : []
  return [...new Set(items.map(Number).filter(id => Number.isInteger(id) && id > 0))]
}
