import { create } from 'qrcode'

/** Without it some scanners take Chinese for another alphabet. */
const BYTE_ORDER_MARK = '\ufeff'

/** The cells of a QR code that holds the text as one row of bytes. */
export function qrModules(text: string): { size: number, isDark(row: number, column: number): boolean } {
  const plain = new TextEncoder().encode(text)
  const isAscii = plain.length === text.length
  const data = isAscii ? plain : new TextEncoder().encode(BYTE_ORDER_MARK + text)
  const { modules } = create([{ data, mode: 'byte' }], { errorCorrectionLevel: 'Q' })
  return { size: modules.size, isDark: (row, column) => !!modules.get(row, column) }
}
