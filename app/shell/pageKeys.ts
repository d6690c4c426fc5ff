const editing = new Set([
  'a',
  'c',
  'v',
  'x',
  'y',
  'z',
  'Backspace',
  'Delete',
  'Insert',
  'Enter',
  'Home',
  'End',
])
const zooming = new Set(['+', '-', '=', '0'])
const formatting = new Set(['b', 'i', 'u'])

type Key = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey'>

/** True for what the browser would do with a key that the application left alone: reload, new window, find, go back. */
export function isBrowserCommand({ key, ctrlKey, metaKey, altKey }: Key, inRichText: boolean): boolean {
  if (ctrlKey || metaKey) {
    // Control and Alt together write characters on many keyboards.
    if (altKey || key.startsWith('Arrow')) return false
    const name = key.length === 1 ? key.toLowerCase() : key
    return !(editing.has(name) || zooming.has(name) || (inRichText && formatting.has(name)))
  }
  if (altKey) return ['ArrowLeft', 'ArrowRight', 'Home'].includes(key)
  return ['F1', 'F3', 'F5', 'F6', 'F7', 'F12'].includes(key)
}

const isEditable = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'))

/** Takes the browser's own shortcuts and menu away, so that the window behaves as an application's. */
export function takeBrowserKeys(): void {
  const last = (event: KeyboardEvent) => {
    const inRichText = event.target instanceof HTMLElement && event.target.isContentEditable
    if (isBrowserCommand(event, inRichText)) event.preventDefault()
  }
  // Added anew on the way down, it runs after every listener of the application on the way up.
  window.addEventListener('keydown', () => window.addEventListener('keydown', last, { once: true }), {
    capture: true,
  })

  window.addEventListener('contextmenu', (event) => {
    if (!isEditable(event.target) && !getSelection()?.toString()) event.preventDefault()
  })
}
