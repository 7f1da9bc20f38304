const SHOWN = 8

/** Names the paragraphs that were read. */
export function sectionsLabel(orders?: readonly number[] | null): string {
  if (!orders?.length) return '全文'
  const first = orders.slice(0, SHOWN).join(',')
  return orders.length > SHOWN ? `第${first}...共${orders.length}个自然段` : `第${first}自然段`
}
