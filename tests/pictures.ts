/** The beginning of a WebP picture that claims a size, as the text of an avatar. Nothing of it can be drawn. */
export function claimedPicture(kind: 'VP8 ' | 'VP8L' | 'VP8X', width: number, height: number): string {
  const bytes = Buffer.alloc(42)
  bytes.write('RIFF', 0)
  bytes.write(`WEBP${kind}`, 8)
  if (kind === 'VP8L') bytes.writeUInt32LE(width - 1 + (height - 1) * 2 ** 14, 21)
  else if (kind === 'VP8X') {
    bytes.writeUIntLE(width - 1, 24, 3)
    bytes.writeUIntLE(height - 1, 27, 3)
  } else {
    // The upper two bits are a hint for scaling.
    bytes.writeUInt16LE(width + 2 ** 14, 26)
    bytes.writeUInt16LE(height, 28)
  }
  return `data:image/webp;base64,${bytes.toString('base64')}`
}

export const smallPicture = claimedPicture('VP8L', 96, 96)
