import { createDecipheriv, pbkdf2Sync } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { tableBlocks } from './levelTable.ts'

/** The browser clears its cache while the folder is read. */
function readIfThere(file: string): Buffer {
  try {
    return readFileSync(file)
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return Buffer.alloc(0)
    throw error
  }
}

/** Without a keyring the browser encrypts under a key that is the same on every machine, so it hides nothing. */
const mark = 'v10'
const knownKey = pbkdf2Sync('peanuts', 'saltysalt', 1, 16, 'sha1')

function unsealed(bytes: Buffer): readonly Buffer[] {
  const found: Buffer[] = []
  for (let at = bytes.indexOf(mark); at >= 0;) {
    const next = bytes.indexOf(mark, at + mark.length)
    const sealed = bytes.subarray(at + mark.length, next < 0 ? undefined : next)
    const decipher = createDecipheriv('aes-128-cbc', knownKey, Buffer.alloc(16, ' ')).setAutoPadding(false)
    found.push(decipher.update(sealed))
    at = next
  }
  return found
}

/** The files under the folder that give the words away, in any form that a thief would try. */
export const filesWith = (folder: string, words: string): readonly string[] =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => join(entry.parentPath, entry.name))
    .filter((file) => {
      const bytes = readIfThere(file)
      const forms = [Buffer.from(words), Buffer.from(words, 'utf16le')]
      return [bytes, ...unsealed(bytes), ...tableBlocks(bytes)].some((text) =>
        forms.some((form) => text.includes(form)),
      )
    })
