/** What an Ogg Opus recording says of itself. */

/** The text that was spoken: the recording script leaves it in the file's title. */
export function recordedText(file: Buffer): string | null {
  const key = Buffer.from('title=')
  const at = file.indexOf(key)
  if (at < 4) return null
  const size = file.readUInt32LE(at - 4)
  return file.subarray(at + key.length, at + size).toString('utf8')
}

const OPUS_RATE = 48_000

/** The last page carries the number of samples before its end. */
export function clipSeconds(file: Buffer): number {
  const lastPage = file.lastIndexOf('OggS')
  return lastPage < 0 ? 0 : Number(file.readBigUInt64LE(lastPage + 6)) / OPUS_RATE
}
