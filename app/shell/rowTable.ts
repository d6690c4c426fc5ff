import { isRecord } from '@bridge/isRecord.ts'

/** Lists of rows on the wire: the names of the columns once, then the values alone. */
type RowTable = { readonly columns: readonly string[]; readonly values: readonly (readonly unknown[])[] }

/** Null for a list whose entries do not all have the same columns. */
function tableOf(list: readonly unknown[]): RowTable | null {
  const [first] = list
  if (!isRecord(first)) return null
  const columns = Object.keys(first)
  const values: unknown[][] = []
  for (const row of list) {
    if (!isRecord(row) || Object.keys(row).length !== columns.length) return null
    const line = columns.map((column) => row[column])
    if (line.includes(undefined)) return null
    values.push(line)
  }
  return { columns, values }
}

const escaped = (character: string) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`

/** A single dash or umlaut makes the browser read megabytes at half the speed, so that rare ones are written as ASCII. */
export function writeList(list: readonly unknown[]): string {
  const text = JSON.stringify(tableOf(list) ?? list)
  const isMostlyAscii = Buffer.byteLength(text) < text.length * 1.1
  return isMostlyAscii ? text.replace(/[^\0-\x7f]/g, escaped) : text
}

export function readList(text: string): unknown[] {
  const content = JSON.parse(text) as RowTable | unknown[]
  if (Array.isArray(content)) return content
  const { columns, values } = content
  return values.map((line) => {
    const row: Record<string, unknown> = {}
    for (let index = 0; index < columns.length; index++) row[columns[index]!] = line[index]
    return row
  })
}
