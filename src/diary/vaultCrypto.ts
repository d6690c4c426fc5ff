import { createStore } from 'zustand/vanilla'

/**
 * One random data key encrypts the diary. The vault row holds it twice: wrapped under the PIN and under the recovery
 * code. The unwrapped key lives only here, in this page's memory. Formats and counts are shared by all PCs of a user:
 * changing one of them makes existing diaries unreadable.
 */

const VAULT_ITERATIONS = 250_000
const SALT_BYTES = 16
const IV_BYTES = 12
const KEY_BYTES = 32
const RECOVERY_SYMBOLS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const RECOVERY_LENGTH = 20

export type PinWrap = { readonly salt_pin: string; readonly wrapped_pin: string }
export type VaultRecord = PinWrap & { readonly salt_rec: string; readonly wrapped_rec: string }

type Held = { readonly key: CryptoKey | null; readonly fingerprint: string | null }
const nothing: Held = { key: null, fingerprint: null }
export const heldVault = createStore<Held>(() => nothing)

type Bytes = Uint8Array<ArrayBuffer>

const randomBytes = (count: number): Bytes => crypto.getRandomValues(new Uint8Array(count))
const utf8 = (text: string): Bytes => new TextEncoder().encode(text)

type NativeBase64 = {
  readonly fromBase64?: (text: string) => Bytes
  readonly prototype: { readonly toBase64?: (this: Uint8Array) => string }
}
/** Newer engines do it themselves, which counts in a diary of thousands of entries. */
const native = Uint8Array as unknown as NativeBase64

function toBase64(bytes: Uint8Array): string {
  if (native.prototype.toBase64) return native.prototype.toBase64.call(bytes)
  let binary = ''
  for (const byte of bytes) binary += String.fromCharCode(byte)
  return btoa(binary)
}

function fromBase64(text: string): Bytes {
  if (native.fromBase64) return native.fromBase64(text)
  const binary = atob(text)
  const bytes = new Uint8Array(binary.length)
  for (let index = 0; index < binary.length; index += 1) bytes[index] = binary.charCodeAt(index)
  return bytes
}

async function seal(key: CryptoKey, bytes: Bytes): Promise<string> {
  const iv = randomBytes(IV_BYTES)
  const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, bytes)
  return `${toBase64(iv)}.${toBase64(new Uint8Array(sealed))}`
}

async function unseal(key: CryptoKey, text: string): Promise<Bytes> {
  const [iv = '', sealed = ''] = String(text).split('.')
  return new Uint8Array(
    await crypto.subtle.decrypt({ name: 'AES-GCM', iv: fromBase64(iv) }, key, fromBase64(sealed)),
  )
}

async function deriveVaultKey(secret: string, salt: Bytes): Promise<CryptoKey> {
  const material = await crypto.subtle.importKey('raw', utf8(secret), 'PBKDF2', false, ['deriveKey'])
  return crypto.subtle.deriveKey(
    { name: 'PBKDF2', hash: 'SHA-256', salt, iterations: VAULT_ITERATIONS },
    material,
    { name: 'AES-GCM', length: 256 },
    false,
    ['encrypt', 'decrypt'],
  )
}

/** Extractable, because a new PIN wraps its bytes again. */
const importDataKey = (bytes: Bytes): Promise<CryptoKey> =>
  crypto.subtle.importKey('raw', bytes, 'AES-GCM', true, ['encrypt', 'decrypt'])

async function wrap(
  bytes: Bytes,
  secret: string,
): Promise<{ readonly salt: string; readonly wrapped: string }> {
  const salt = randomBytes(SALT_BYTES)
  return { salt: toBase64(salt), wrapped: await seal(await deriveVaultKey(secret, salt), bytes) }
}

async function wrapForPin(bytes: Bytes, pin: string): Promise<PinWrap> {
  const { salt, wrapped } = await wrap(bytes, pin)
  return { salt_pin: salt, wrapped_pin: wrapped }
}

/** Null for a wrong secret and for a damaged record alike. */
async function unwrap(wrapped: string, salt: string, secret: string): Promise<Bytes | null> {
  try {
    return await unseal(await deriveVaultKey(secret, fromBase64(salt)), wrapped)
  } catch {
    return null
  }
}

function makeRecoveryCode(): string {
  const symbols = Array.from(randomBytes(RECOVERY_LENGTH), (byte) => RECOVERY_SYMBOLS[byte % 32]).join('')
  return symbols.match(/.{4}/g)!.join('-')
}

const normalizeRecoveryCode = (typed: string): string => typed.toUpperCase().replace(/[^A-Z0-9]/g, '')

function theHeldKey(): CryptoKey {
  const key = getVaultKey()
  if (!key) throw new Error('Diary is locked')
  return key
}

type Fingerprinted = Pick<VaultRecord, 'salt_rec' | 'wrapped_rec'>

/** The same for two records exactly when they hold the same data key, whatever their PINs. */
export const vaultFingerprint = (record: Fingerprinted | null | undefined): string | null =>
  record ? `${record.salt_rec}|${record.wrapped_rec}` : null

export const getVaultKey = (): CryptoKey | null => heldVault.getState().key
export const isVaultUnlocked = (): boolean => getVaultKey() !== null
export const currentVaultFingerprint = (): string | null => heldVault.getState().fingerprint

export const setVaultKey = (key: CryptoKey, record?: Fingerprinted): void =>
  heldVault.setState(record ? { key, fingerprint: vaultFingerprint(record) } : { key })

export const lockVault = (): void => heldVault.setState(nothing)

/** Holds the new key. The record is not stored by this. */
export async function createVault(
  pin: string,
): Promise<{ readonly record: VaultRecord; readonly recoveryCode: string }> {
  const bytes = randomBytes(KEY_BYTES)
  const recoveryCode = makeRecoveryCode()
  const forCode = await wrap(bytes, normalizeRecoveryCode(recoveryCode))
  const record = { ...(await wrapForPin(bytes, pin)), salt_rec: forCode.salt, wrapped_rec: forCode.wrapped }
  setVaultKey(await importDataKey(bytes), record)
  return { record, recoveryCode }
}

/** A wrong PIN leaves a key that is already held alone. */
export async function unlockVault(record: VaultRecord, pin: string): Promise<boolean> {
  const key = await openSyncedVault(record, pin)
  if (key) setVaultKey(key, record)
  return key !== null
}

/** The key of another PC's vault; the held one stays. */
export async function openSyncedVault(record: VaultRecord, pin: string): Promise<CryptoKey | null> {
  const bytes = await unwrap(record.wrapped_pin, record.salt_pin, pin)
  return bytes && importDataKey(bytes)
}

/** Opens with the recovery code, which keeps working, and answers the key wrapped under the new PIN. */
export async function recoverVault(
  record: VaultRecord,
  typedCode: string,
  newPin: string,
): Promise<PinWrap | null> {
  const bytes = await unwrap(record.wrapped_rec, record.salt_rec, normalizeRecoveryCode(typedCode))
  if (!bytes) return null
  setVaultKey(await importDataKey(bytes), record)
  return wrapForPin(bytes, newPin)
}

export async function rewrapVaultPin(newPin: string): Promise<PinWrap> {
  const bytes = await crypto.subtle.exportKey('raw', theHeldKey())
  return wrapForPin(new Uint8Array(bytes), newPin)
}

export const encryptJsonWith = (key: CryptoKey, value: unknown): Promise<string> =>
  seal(key, utf8(JSON.stringify(value)))

export async function decryptJsonWith(key: CryptoKey, text: string): Promise<unknown> {
  return JSON.parse(new TextDecoder().decode(await unseal(key, text)))
}

export const encryptEntryPayload = async (value: unknown): Promise<string> =>
  encryptJsonWith(theHeldKey(), value)

export const decryptEntryPayload = async (text: string): Promise<unknown> =>
  decryptJsonWith(theHeldKey(), text)
