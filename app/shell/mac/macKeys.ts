import { readAccelerator, sumOf } from '../accelerator.ts'

const modifierBits = { super: 0x100, shift: 0x200, alt: 0x800, control: 0x1000 }

/** By their places on the keyboard: the rows as a US keyboard has them, each with its numbers. */
const rows: readonly (readonly [keys: string, numbers: readonly number[]])[] = [
  ['1234567890-=', [18, 19, 20, 21, 23, 22, 26, 28, 25, 29, 27, 24]],
  ['qwertyuiop[]', [12, 13, 14, 15, 17, 16, 32, 34, 31, 35, 33, 30]],
  ["asdfghjkl;'\\", [0, 1, 2, 3, 5, 4, 38, 40, 37, 41, 39, 42]],
  ['zxcvbnm,./', [6, 7, 8, 9, 11, 45, 46, 43, 47, 44]],
  [' `', [49, 50]],
]
/** With Shift held a key reports its upper sign. */
const upperSigns = '!@#$%^&*()_+{}:"|<>?~'
const lowerSigns = "1234567890-=[];'\\,./`"

const functionKeys = [
  122, 120, 99, 118, 96, 97, 98, 100, 101, 109, 103, 111, 105, 107, 113, 106, 64, 79, 80, 90,
]

const keys = new Map<string, number>([
  ...rows.flatMap(([names, numbers]) => [...names].map((name, index) => [name, numbers[index]!] as const)),
  ...functionKeys.map((number, index) => [`f${index + 1}`, number] as const),
  ['return', 36],
  ['tab', 48],
  ['backspace', 51],
  ['escape', 53],
  ['insert', 114],
  ['home', 115],
  ['pageup', 116],
  ['delete', 117],
  ['end', 119],
  ['pagedown', 121],
  ['left', 123],
  ['right', 124],
  ['down', 125],
  ['up', 126],
])

export type MacHotkey = { readonly key: number; readonly modifiers: number }

export function readMacHotkey(text: string): MacHotkey | null {
  const accelerator = readAccelerator(text)
  if (!accelerator) return null
  const lower = lowerSigns[upperSigns.indexOf(accelerator.key)]
  const key = keys.get(lower ?? accelerator.key)
  return key === undefined ? null : { key, modifiers: sumOf(accelerator.modifiers, modifierBits) }
}
