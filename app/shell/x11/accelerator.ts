import x11 from 'x11'

/** A key combination as the X server knows it. Its text form joins the modifiers and one key by "+". */
export type Accelerator = { readonly modifiers: number; readonly keysym: number }

const modifierBits = new Map(
  Object.entries({
    shift: 1,
    control: 4,
    ctrl: 4,
    commandorcontrol: 4,
    cmdorctrl: 4,
    alt: 8,
    option: 8,
    super: 64,
    meta: 64,
    command: 64,
    cmd: 64,
  }),
)

/** The X names of keys that type no character; both the browser's names and the short ones are heard. */
const namedKeys = new Map(
  Object.entries({
    space: 'space',
    plus: 'plus',
    enter: 'Return',
    return: 'Return',
    esc: 'Escape',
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
    arrowup: 'Up',
    arrowdown: 'Down',
    arrowleft: 'Left',
    arrowright: 'Right',
  }),
)

function keysymOf(key: string): number | null {
  // The X number of a Latin character is its code. With Shift held a key reports its upper sign ("!" for "1").
  if (/^[\x20-\x7e\xa0-\xff]$/.test(key)) return key.toLowerCase().charCodeAt(0)
  const isFunctionKey = /^f([1-9]|1[0-9]|2[0-4])$/i.test(key)
  const name = isFunctionKey ? key.toUpperCase() : namedKeys.get(key.toLowerCase())
  return x11.keySyms[`XK_${name}`]?.code ?? null
}

export function parseAccelerator(text: string): Accelerator | null {
  // A "+" at the end is the key itself.
  const parts = text.endsWith('++') ? [...text.slice(0, -2).split('+'), '+'] : text.split('+')
  const key = parts.pop() ?? ''
  const keysym = keysymOf(key)
  const bits = parts.map((part) => modifierBits.get(part.trim().toLowerCase()))
  if (keysym === null || bits.some((bit) => bit === undefined)) return null
  return { modifiers: bits.reduce<number>((all, bit) => all | bit!, 0), keysym }
}
