import { CODE_LENGTH } from '@bridge/account.ts'

/** A code as far as it is typed: digits only, without gaps. `next` is the box that waits for the next one. */
export type CodeChange = { readonly code: string; readonly next: number }

const clamp = (box: number) => Math.max(0, Math.min(box, CODE_LENGTH - 1))

/** Writes the digits of a text from a box on; null when it has none. */
export function fillFrom(code: string, box: number, text: string): CodeChange | null {
  const digits = text.replace(/\D/g, '').slice(0, CODE_LENGTH - box)
  if (!digits) return null
  const start = Math.min(box, code.length)
  return {
    code: (code.slice(0, start) + digits + code.slice(box + digits.length)).slice(0, CODE_LENGTH),
    next: clamp(start + digits.length),
  }
}

/** What a box holds after typing into it. */
export const typeInto = (code: string, box: number, text: string): CodeChange | null =>
  text ? fillFrom(code, box, text) : { code: code.slice(0, box) + code.slice(box + 1), next: box }

/** Backspace in an empty box takes the digit before it. */
export const eraseBefore = (code: string, box: number): CodeChange => ({
  code: code.slice(0, box - 1),
  next: clamp(box - 1),
})
