import { isTextField } from '../page/typingTarget.ts'

/** As long as a slow double click takes. */
const doublePressMs = 500
/** Pixels. Whoever leads the pointer further has chosen anew. */
const reach = 5

const controls = 'button, a[href], input, select, textarea, summary, [contenteditable="true"], [tabindex="0"]'
const leadingKeys = ['Control', 'Shift', 'Alt', 'Meta', 'AltGraph']

type Press = {
  readonly at: number
  /** Whatever was pressed: a control, or a place that is none. */
  readonly on: Element
  /** The page may draw another control with the same element. */
  readonly says: string | null
  /** A key has none. */
  readonly place: { readonly x: number; readonly y: number } | null
}

function pressOf(event: Event): Press {
  const target = event.target instanceof Element ? event.target : document.documentElement
  const on = target.closest(controls) ?? target
  const says = on.matches('button, a') ? (on.getAttribute('aria-label') ?? on.textContent) : null
  const place = event instanceof MouseEvent ? { x: event.clientX, y: event.clientY } : null
  return { at: event.timeStamp, on, says, place }
}

/** By the time of the presses themselves: a busy page hears of them late. */
function belongsTo(first: Press, { at, place }: Press): boolean {
  if (at - first.at >= doublePressMs) return false
  if (!place || !first.place) return place === first.place
  return Math.hypot(place.x - first.place.x, place.y - first.place.y) < reach
}

function meansSomethingElse(first: Press, { on, says }: Press): boolean {
  if (isTextField(on)) {
    // Enter leads from line to line and two presses choose a word, but neither answers the form that the first has brought.
    const dialog = on.closest('[role="dialog"]')
    return dialog !== null && !dialog.contains(first.on)
  }
  if (on !== first.on) return true
  return !on.matches('[data-every-press]') && (says !== first.says || on.closest('[data-once]') !== null)
}

/** As long as it takes to see that something has come. */
const seenAfterMs = 700
let inSightSince = 0
globalThis.document?.addEventListener('visibilitychange', ({ timeStamp }) => (inSightSince = timeStamp))

/**
 * As the `ref` of what nobody has opened: a press or an Enter that meets it in its first moment was meant for what stood
 * there, and does nothing.
 */
export function comesByItself(element: HTMLElement | null): void {
  if (element) element.dataset.came = String(performance.now())
}

function isUnseen({ target, timeStamp }: Event): boolean {
  const came = target instanceof Element && target.closest('[data-came]')?.getAttribute('data-came')
  return Boolean(came) && timeStamp - Math.max(Number(came), inSightSince) < seenAfterMs
}

/**
 * The second half of a double click, a second Enter or a held key means what the first one pressed, and not what has
 * taken its place since: there it does nothing. Nor does it where the control is still the same, but a second press would
 * do harm, which the control says itself with `data-once`. One that is made to be clicked through, and says something else after each
 * press, says `data-every-press`.
 */
export function ignoreSecondPresses(page: Window): void {
  let first: Press | null = null
  let isIgnored = false

  const judge = (press: Press, isHeld = false) => {
    isIgnored = first !== null && (isHeld || belongsTo(first, press)) && meansSomethingElse(first, press)
    // What is ignored begins nothing new.
    if (!isIgnored) first = press
  }
  const swallow = (event: Event) => {
    if (!isIgnored) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const onPointerDown = (event: PointerEvent) => {
    isIgnored = isUnseen(event)
    if (event.button === 0 && !isIgnored) judge(pressOf(event))
    swallow(event)
  }
  // A key that presses a button makes a click, too, which has no count.
  const onClick = (event: MouseEvent) => event.detail > 0 && swallow(event)

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, repeat, target } = event
    if (leadingKeys.includes(key)) return
    if (key !== 'Enter' && (key !== ' ' || isTextField(target))) return void (first = null)
    isIgnored = isUnseen(event)
    if (!isIgnored) judge(pressOf(event), repeat)
    swallow(event)
  }

  page.addEventListener('pointerdown', onPointerDown, true)
  for (const kind of ['mousedown', 'click', 'dblclick'] as const) page.addEventListener(kind, onClick, true)
  page.addEventListener('keydown', onKeyDown, true)
}
