import { bind, type Handle } from './native.ts'

/** Values under the key of the user who is signed in. */

const USER: Handle = 0xffffffff80000001n
const TEXT = 1
const ANY_TYPE = 0xffff

const setValue = bind<(...values: (Handle | string | Buffer)[]) => number>(
  'advapi32',
  'int __stdcall RegSetKeyValueW(uintptr_t root, str16 key, str16 name, uint32_t type, uint8_t *data, uint32_t length)',
)
const getValue = bind<(...values: (Handle | string | Buffer | null | [number])[]) => number>(
  'advapi32',
  'int __stdcall RegGetValueW(uintptr_t root, str16 key, str16 name, uint32_t types, void *type, _Out_ uint8_t *data, _Inout_ uint32_t *length)',
)
const deleteValue = bind<(root: Handle, key: string, name: string) => number>(
  'advapi32',
  'int __stdcall RegDeleteKeyValueW(uintptr_t root, str16 key, str16 name)',
)

export function writeText(key: string, name: string, text: string): void {
  const data = Buffer.from(`${text}\0`, 'utf16le')
  const code = setValue(USER, key, name, TEXT, data, data.length)
  if (code !== 0) throw new Error(`Windows did not take the setting (${code}).`)
}

/** Null for a value that is not there. */
export function readValue(key: string, name: string): Buffer | null {
  const data = Buffer.alloc(4096)
  const length: [number] = [data.length]
  return getValue(USER, key, name, ANY_TYPE, null, data, length) === 0 ? data.subarray(0, length[0]) : null
}

export const removeValue = (key: string, name: string): void => void deleteValue(USER, key, name)
