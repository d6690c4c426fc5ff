export type Modifier = 'shift' | 'control' | 'alt' | 'super'

/**
 * A key combination. Its text form joins the modifiers and one key by "+". The key is a character in lower case or one
 * of the names below.
 */
export type Accelerator = { readonly modifiers: ReadonlySet<Modifier>; readonly key: string }

const mainModifier: Modifier = process.platform === 'darwin' ? 'super' : 'control'

const modifiers = new Map<string, Modifier>(
  Object.entries({
    shift: 'shift',
    control: 'control',
    ctrl: 'control',
    commandorcontrol: mainModifier,
    cmdorctrl: mainModifier,
    alt: 'alt',
    option: 'alt',
    super: 'super',
    meta: 'super',
    command: 'super',
    cmd: 'super',
  }),
)

/** Keys that type no character of their own; both the browser's names and the short ones are heard. */
const keys = new Map(
  Object.entries({
    space: ' ',
    plus: '+',
    enter: 'return',
    return: 'return',
    esc: 'escape',
    escape: 'escape',
    tab: 'tab',
    backspace: 'backspace',
    delete: 'delete',
    insert: 'insert',
    home: 'home',
    end: 'end',
    pageup: 'pageup',
    pagedown: 'pagedown',
    up: 'up',
    down: 'down',
    left: 'left',
    right: 'right',
    arrowup: 'up',
    arrowdown: 'down',
    arrowleft: 'left',
    arrowright: 'right',
  }),
)

function readKey(text: string): string | undefined {
  const key = text.toLowerCase()
  return /^([\x20-\x7e\xa0-\xff]|f([1-9]|1\d|2[0-4]))$/.test(key) ? key : keys.get(key)
}

export function readAccelerator(text: string): Accelerator | null {
  // A "+" at the end is the key itself.
  const parts = text.endsWith('++') ? [...text.slice(0, -2).split('+'), '+'] : text.split('+')
  const key = readKey(parts.pop() ?? '')
  const held = parts.map((part) => modifiers.get(part.trim().toLowerCase()))
  if (key === undefined || !held.every((modifier) => modifier !== undefined)) return null
  return { modifiers: new Set(held), key }
}

/** The sum of the bits by which a system knows the modifiers. */
export const sumOf = (held: ReadonlySet<Modifier>, bits: Readonly<Record<Modifier, number>>): number =>
  [...held].reduce((sum, modifier) => sum | bits[modifier], 0)
