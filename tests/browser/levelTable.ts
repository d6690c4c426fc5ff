/**
 * Reads the tables in which the browser keeps what a page stores. Their blocks are compressed with Snappy, which cuts
 * a word in pieces where it repeats an earlier one.
 */
type Reader = { readonly bytes: Buffer; at: number }

function readVarint(from: Reader): number {
  let value = 0
  for (let shift = 0; ; shift += 7) {
    const byte = from.bytes.readUInt8(from.at++)
    value += (byte & 127) * 2 ** shift
    if (byte < 128) return value
  }
}

export function unsnap(bytes: Buffer): Buffer {
  const from: Reader = { bytes, at: 0 }
  const out = Buffer.alloc(readVarint(from))
  let end = 0
  while (from.at < bytes.length) {
    const tag = bytes.readUInt8(from.at++)
    const kind = tag & 3
    if (kind === 0) {
      const more = Math.max(0, (tag >> 2) - 59)
      const length = (more > 0 ? bytes.readUIntLE(from.at, more) : tag >> 2) + 1
      from.at += more
      end += bytes.copy(out, end, from.at, from.at + length)
      from.at += length
    } else {
      const width = kind === 3 ? 4 : kind
      const near = bytes.readUIntLE(from.at, width)
      from.at += width
      const length = kind === 1 ? ((tag >> 2) & 7) + 4 : (tag >> 2) + 1
      const back = kind === 1 ? ((tag >> 5) << 8) + near : near
      // One by one: a copy may reach into what it writes itself.
      for (const stop = end + length; end < stop; end += 1) out[end] = out[end - back]!
    }
  }
  return out
}

const footerLength = 48
const magic = Buffer.from('57fb808b247547db', 'hex')

function readBlock(table: Buffer, handle: Reader): Buffer {
  const start = readVarint(handle)
  const end = start + readVarint(handle)
  const block = table.subarray(start, end)
  return table[end] === 1 ? unsnap(block) : block
}

/** The blocks of a table in the clear, also those with values that were overwritten since; none for any other file. */
export function tableBlocks(table: Buffer): readonly Buffer[] {
  if (table.length < footerLength || !table.subarray(-magic.length).equals(magic)) return []
  const footer: Reader = { bytes: table, at: table.length - footerLength }
  readBlock(table, footer)
  const index: Reader = { bytes: readBlock(table, footer), at: 0 }
  const restarts = index.bytes.readUInt32LE(index.bytes.length - 4)
  const end = index.bytes.length - 4 * (restarts + 1)
  const blocks: Buffer[] = []
  while (index.at < end) {
    readVarint(index)
    const ownKey = readVarint(index)
    const value = readVarint(index)
    index.at += ownKey
    blocks.push(readBlock(table, { bytes: index.bytes, at: index.at }))
    index.at += value
  }
  return blocks
}
