import koffi from 'koffi'
import type { SecretBox } from '../Shell.ts'
import { bind, type Handle } from './native.ts'

koffi.struct('Bytes', { length: 'uint32_t', data: 'uint8_t *' })
type Answer = { length?: number; data?: unknown }
type Protect = (input: object, ...rest: [...(null | number)[], Answer]) => boolean

const protect = bind<Protect>(
  'crypt32',
  'bool __stdcall CryptProtectData(Bytes *input, void *description, void *entropy, void *reserved, void *prompt, uint32_t flags, _Out_ Bytes *output)',
)
const unprotect = bind<Protect>(
  'crypt32',
  'bool __stdcall CryptUnprotectData(Bytes *input, void *description, void *entropy, void *reserved, void *prompt, uint32_t flags, _Out_ Bytes *output)',
)
const free = bind<(data: unknown) => Handle>('kernel32', 'uintptr_t __stdcall LocalFree(void *data)')

const WITHOUT_ASKING = 1

function run(change: Protect, data: Buffer): Buffer {
  const answer: Answer = {}
  if (!change({ length: data.length, data }, null, null, null, null, WITHOUT_ASKING, answer))
    throw new Error('Windows did not open or seal that for this user.')
  const bytes = Buffer.from(koffi.decode(answer.data, 'uint8_t', answer.length ?? 0) as Uint8Array)
  free(answer.data)
  return bytes
}

/** Windows' own protection with the key of the user who is signed in. */
export const dataProtection: SecretBox = {
  encrypt: (text) => run(protect, Buffer.from(text)),
  decrypt: (sealed) => run(unprotect, sealed).toString(),
}
