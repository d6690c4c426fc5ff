import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import type { SecretBox } from './Shell.ts'

const NONCE_BYTES = 12
const TAG_BYTES = 16

/** Seals with a key of 32 bytes that the system keeps for this user. */
export function createSecretBox(key: Buffer): SecretBox {
  return {
    encrypt: (text) => {
      const nonce = randomBytes(NONCE_BYTES)
      const cipher = createCipheriv('aes-256-gcm', key, nonce)
      const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
      return Buffer.concat([nonce, cipher.getAuthTag(), sealed])
    },
    decrypt: (sealed) => {
      const textStart = NONCE_BYTES + TAG_BYTES
      const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(0, NONCE_BYTES), {
        authTagLength: TAG_BYTES,
      })
      decipher.setAuthTag(sealed.subarray(NONCE_BYTES, textStart))
      return Buffer.concat([decipher.update(sealed.subarray(textStart)), decipher.final()]).toString('utf8')
    },
  }
}
