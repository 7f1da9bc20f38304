/** The section that holds the line, by the sections' bottom edges from top to bottom. Below the last edge it is still the last section. */
export function findActiveSection(bottoms: readonly number[], line: number): number {
  const index = bottoms.findIndex(bottom => line < bottom)
  return index < 0 ? Math.max(0, bottoms.length - 1) : index
}
