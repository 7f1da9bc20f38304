const ID3_HEADER = 10

/** Where the sound begins: after an ID3v2 tag, if there is one. */
export function audioOffset(bytes: Uint8Array): number {
  if (bytes.length < ID3_HEADER || bytes[0] !== 0x49 || bytes[1] !== 0x44 || bytes[2] !== 0x33) return 0
  const size = bytes[6]! << 21 | bytes[7]! << 14 | bytes[8]! << 7 | bytes[9]!
  const hasFooter = bytes[3] === 4 && (bytes[5]! & 0x10) !== 0
  return ID3_HEADER + size + (hasFooter ? ID3_HEADER : 0)
}

/** Whether the file is what the speech service expects: MPEG-2 Layer III, 16 kHz, mono. */
export function checkMp3Header(bytes: Uint8Array): boolean {
  const at = audioOffset(bytes)
  return bytes.length > at + 4
    && bytes[at] === 0xFF
    && (bytes[at + 1]! & 0xFE) === 0xF2
    && (bytes[at + 2]! & 0x0C) === 0x08
    && (bytes[at + 3]! & 0xC0) === 0xC0
}
