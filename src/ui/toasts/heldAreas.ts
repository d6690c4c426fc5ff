import type { Rect } from '../menus/placement.ts'
import type { HeldArea } from './clearPlace.ts'

/** Whole things, of which not even a corner is covered. */
const wholes = '[data-keep-clear], [role="toolbar"], [data-dialog] > [role="dialog"]'
const controls =
  'button, a[href], input, textarea, select, summary, [role="button"], [role="slider"], [draggable="true"], [tabindex="0"]'
/** Square pixels. A larger control, such as a card or a scene, is pressed beside the toast. */
const largeControl = 40_000

/** Whether a press there reaches it: it is neither scrolled away nor under a dialog. */
function canBePressed(element: Element, { left, top, right, bottom }: Rect, toasts: Element): boolean {
  const [x, y] = [(left + right) / 2, (top + bottom) / 2]
  let met = document.elementFromPoint(x, y)
  // Everything that lies there takes far longer to learn.
  if (toasts.contains(met))
    met = document.elementsFromPoint(x, y).find((other) => !toasts.contains(other)) ?? null
  return met !== null && !toasts.contains(element) && (element.contains(met) || met.contains(element))
}

/** Everything in the window that can be pressed or written in now. */
export function heldAreas(toasts: Element): readonly HeldArea[] {
  const held: HeldArea[] = []
  for (const element of document.querySelectorAll(`${wholes}, ${controls}`)) {
    const { left, top, right, bottom, width, height } = element.getBoundingClientRect()
    const isInWindow = width > 0 && bottom > 0 && top < window.innerHeight
    if (!isInWindow || (width * height > largeControl && !element.matches(wholes))) continue
    const rect = { left, top, right, bottom }
    let answer: boolean | undefined
    held.push({ ...rect, isInUse: () => (answer ??= canBePressed(element, rect, toasts)) })
  }
  return held
}

/** Where the user writes; null without a caret. */
export function caretArea(): Rect | null {
  const focused = document.activeElement
  if (!(focused instanceof HTMLElement) || !focused.isContentEditable) return null
  const caret = document.getSelection()
  return caret?.rangeCount ? caret.getRangeAt(0).getBoundingClientRect() : null
}
