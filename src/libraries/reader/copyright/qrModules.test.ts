/*
 * Checks that text is encoded as bytes, with a byte order mark where it isn't plain ASCII.
 */
import { create } from 'qrcode'
import { expect, test, vi } from 'vitest'
import { qrModules } from './qrModules'

vi.mock('qrcode', { spy: true })

test.each([
  ['ABC123', [65, 66, 67, 49, 50, 51]],
  ['课', [0xef, 0xbb, 0xbf, 0xe8, 0xaf, 0xbe]],
])('%s is one row of bytes', (text, bytes) => {
  // 21 cells a side is the smallest QR code.
  expect(qrModules(text).size).toBe(21)
  expect(create).toHaveBeenLastCalledWith([{ data: Uint8Array.from(bytes), mode: 'byte' }], { errorCorrectionLevel: 'Q' })
})
