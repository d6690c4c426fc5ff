/** The text form of a key combination: modifiers and one key, joined by "+". */
export type Accelerator = { readonly modifiers: number; readonly keysym: string }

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

/** Keys whose X name differs from the one in the text; both the browser's names and the short ones are heard. */
const keysyms = new Map(
  Object.entries({
    space: 'space',
    ' ': 'space',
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
    plus: 'plus',
    '+': 'plus',
    '-': 'minus',
    '=': 'equal',
    ',': 'comma',
    '.': 'period',
    '/': 'slash',
    '\\': 'backslash',
    ';': 'semicolon',
    "'": 'apostrophe',
    '`': 'grave',
    '[': 'bracketleft',
    ']': 'bracketright',
  }),
)

function keysymOf(key: string): string | null {
  const named = keysyms.get(key.toLowerCase())
  if (named) return named
  if (/^[a-z0-9]$/i.test(key)) return key.toLowerCase()
  return /^f([1-9]|1[0-9]|2[0-4])$/i.test(key) ? key.toUpperCase() : null
}

export function parseAccelerator(text: string): Accelerator | null {
  // A "+" at the end is the key itself.
  const parts = text.endsWith('++') ? [...text.slice(0, -2).split('+'), '+'] : text.split('+')
  const key = parts.pop() ?? ''
  const keysym = keysymOf(key)
  const bits = parts.map((part) => modifierBits.get(part.trim().toLowerCase()))
  if (!keysym || bits.some((bit) => bit === undefined)) return null
  return { modifiers: bits.reduce<number>((all, bit) => all | bit!, 0), keysym }
}
