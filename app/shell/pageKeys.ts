const editing = new Set([
  // The browser's search finds a word in a long text; G goes on to the next one.
  'f',
  'g',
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
/** With Shift the others open the browser's tools, its search of tabs and its dialog for deleting data. */
const editingWithShift = new Set(['g', 'v', 'z', 'Enter', 'Home', 'End'])
const zooming = new Set(['+', '-', '=', '0'])
const formatting = new Set(['b', 'i', 'u'])

type Key = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'altKey' | 'shiftKey'>

/** True for what the browser would do with a key that the application left alone: reload, new window, go back. */
export function isBrowserCommand(
  { key, ctrlKey, metaKey, altKey, shiftKey }: Key,
  inRichText: boolean,
): boolean {
  if (ctrlKey || metaKey) {
    if (key.startsWith('Arrow')) return false
    // Control and Alt together write characters on many keyboards; Command and Option open the tools of a Mac.
    if (altKey) return metaKey
    const name = key.length === 1 ? key.toLowerCase() : key
    if (zooming.has(name)) return false
    if (shiftKey) return !editingWithShift.has(name)
    return !(editing.has(name) || (inRichText && formatting.has(name)))
  }
  if (altKey) return ['ArrowLeft', 'ArrowRight', 'Home'].includes(key)
  // The browser's task manager.
  if (shiftKey && key === 'Escape') return true
  return ['F1', 'F5', 'F6', 'F7', 'F12'].includes(key)
}

const isEditable = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'))

/** Takes the browser's own shortcuts and menu away, so that the window behaves as an application's. */
export function takeBrowserKeys(): void {
  const last = (event: KeyboardEvent) => {
    const inRichText = event.target instanceof HTMLElement && event.target.isContentEditable
    if (isBrowserCommand(event, inRichText)) event.preventDefault()
  }
  const first = (event: KeyboardEvent) => {
    // Added anew on the way down, it runs after every listener of the application on the way up.
    window.addEventListener('keydown', last, { once: true })
    // A key that a popover keeps to itself never gets that far.
    event.stopPropagation = () => {
      last(event)
      Event.prototype.stopPropagation.call(event)
    }
  }
  window.addEventListener('keydown', first, { capture: true })

  window.addEventListener('contextmenu', (event) => {
    if (!isEditable(event.target) && !getSelection()?.toString()) event.preventDefault()
  })
}
