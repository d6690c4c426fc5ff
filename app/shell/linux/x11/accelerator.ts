import x11 from 'x11'
import { readAccelerator, sumOf } from '../../accelerator.ts'

/** A key combination as the X server knows it. */
export type XAccelerator = { readonly modifiers: number; readonly keysym: number }

const modifierBits = { shift: 1, control: 4, alt: 8, super: 64 }

const names: Readonly<Record<string, string>> = {
  return: 'Return',
  escape: 'Escape',
  tab: 'Tab',
  backspace: 'BackSpace',
  delete: 'Delete',
  insert: 'Insert',
  home: 'Home',
  end: 'End',
  pageup: 'Page_Up',
  pagedown: 'Page_Down',
  up: 'Up',
  down: 'Down',
  left: 'Left',
  right: 'Right',
}

/** The X number of a Latin character is its code. With Shift held a key reports its upper sign ("!" for "1"). */
const keysymOf = (key: string): number | undefined =>
  key.length === 1 ? key.charCodeAt(0) : x11.keySyms[`XK_${names[key] ?? key.toUpperCase()}`]?.code

export function parseAccelerator(text: string): XAccelerator | null {
  const accelerator = readAccelerator(text)
  const keysym = accelerator && keysymOf(accelerator.key)
  return keysym ? { modifiers: sumOf(accelerator.modifiers, modifierBits), keysym } : null
}
