import { createCipheriv, createDecipheriv, pbkdf2, randomBytes } from 'node:crypto'
import { promisify } from 'node:util'

/** A piece of the diary as it leaves this PC: "enc:v1:", the vector, a colon, the cipher text with its tag. */
export type SealedValue = string

/** Lies in the cloud, so that a new PC can tell a right passphrase from a wrong one. */
export type DiarySyncParams = {
  readonly v: number
  readonly salt: string
  readonly iter: number
  readonly check: SealedValue
}

export const PREFIX = 'enc:v1:'
export const ITERATIONS = 600_000
/** The cloud may ask for more rounds, never for a weaker key, and not for so many that this PC works for hours. */
const LEAST_ITERATIONS = 310_000
const MOST_ITERATIONS = 10_000_000

const VECTOR_BYTES = 12
const TAG_BYTES = 16
const SALT_BYTES = 16
const CHECK_TEXT = 'this diary opens for me'

const derive = promisify(pbkdf2)

export const deriveKey = (passphrase: string, salt: Uint8Array, iterations = ITERATIONS): Promise<Buffer> =>
  derive(passphrase, salt, iterations, 32, 'sha256')

export function seal(key: Uint8Array, text: string): SealedValue {
  const vector = randomBytes(VECTOR_BYTES)
  const cipher = createCipheriv('aes-256-gcm', key, vector)
  const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()])
  return `${PREFIX}${vector.toString('base64')}:${body.toString('base64')}`
}

export const isSealed = (value: unknown): value is SealedValue =>
  typeof value === 'string' && value.startsWith(PREFIX)

/** Throws on anything that this key has not sealed. */
export function open(key: Uint8Array, sealed: unknown): string {
  if (!isSealed(sealed)) throw new Error('not sealed')
  const [vector, body] = sealed
    .slice(PREFIX.length)
    .split(':')
    .map((part) => Buffer.from(part, 'base64'))
  if (vector?.length !== VECTOR_BYTES || !body || body.length < TAG_BYTES) throw new Error('bad envelope')
  const decipher = createDecipheriv('aes-256-gcm', key, vector, { authTagLength: TAG_BYTES })
  decipher.setAuthTag(body.subarray(-TAG_BYTES))
  return Buffer.concat([decipher.update(body.subarray(0, -TAG_BYTES)), decipher.final()]).toString('utf8')
}

export async function makeParams(passphrase: string): Promise<{ params: DiarySyncParams; key: Buffer }> {
  const salt = randomBytes(SALT_BYTES)
  const key = await deriveKey(passphrase, salt)
  return {
    params: { v: 1, salt: salt.toString('base64'), iter: ITERATIONS, check: seal(key, CHECK_TEXT) },
    key,
  }
}

/** The key, or null when the passphrase is not the one these params were made with. */
export async function keyFromParams(
  passphrase: string,
  { salt, iter, check }: Partial<DiarySyncParams>,
): Promise<Buffer | null> {
  const iterations = Math.max(LEAST_ITERATIONS, Math.floor(Number(iter)) || 0)
  if (!salt || !check || iterations > MOST_ITERATIONS) return null
  const key = await deriveKey(passphrase, Buffer.from(salt, 'base64'), iterations)
  try {
    return open(key, check) === CHECK_TEXT ? key : null
  } catch {
    return null
  }
}
