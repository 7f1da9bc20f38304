/*
 * Checks which byte sequences checkMp3Header accepts, with and without a tag before the sound.
 */
import { expect, test } from 'vitest'
import { checkMp3Header } from './mp3Header'

/**
 * Four header bytes and one more, because a header with nothing after it is refused.
 */
const frame = [0xFF, 0xF3, 0x88, 0xC4, 0]
/**
 * The size is split into 7-bit halves: 300 gives 2 and 44, as 2 * 128 + 44 = 300. Two such bytes
 * reach 16383.
 */
const tag = (size: number, version = 3, flags = 0) => [0x49, 0x44, 0x33, version, 0, flags, 0, 0, size >> 7, size & 0x7F]
const zeros = (length: number) => Array<number>(length).fill(0)

test.each([
  ['16 kHz, mono, MPEG-2', frame, true],
  ['the same with a checksum', [0xFF, 0xF2, 0x88, 0xC4, 0], true],
  ['nothing after the header', frame.slice(0, 4), false],
  ['MPEG-1', [0xFF, 0xFB, 0x88, 0xC4, 0], false],
  ['22 kHz', [0xFF, 0xF3, 0x80, 0xC4, 0], false],
  ['stereo', [0xFF, 0xF3, 0x88, 0x04, 0], false],
  ['no sound at all', [], false],
  ['after a tag longer than 127 bytes', [...tag(300), ...zeros(300), ...frame], true],
  ['after a tag with a footer', [...tag(20, 4, 0x10), ...zeros(20 + 10), ...frame], true],
  ['a footer flag that this version of the tag does not know', [...tag(20, 3, 0x10), ...zeros(20), ...frame], true],
  ['a tag that promises more than the file holds', [...tag(20), ...frame], false],
])('%s', (_, bytes, accepted) => {
  expect(checkMp3Header(new Uint8Array(bytes))).toBe(accepted)
})
