import { useEffect, type RefObject } from 'react'

/** Without a key, the stickers are whole again. */
const restMs = 1500

/** The line with the caret. An empty one has no words to measure, and a plain text area tells only where it stands itself. */
function writtenLine(): DOMRect | undefined {
  const selection = getSelection()
  const place = selection?.focusNode
  if (place instanceof Element) return place.getBoundingClientRect()
  return place ? selection!.getRangeAt(0).getClientRects()[0] : undefined
}

/** Marks the stickers that lie over the line being written, while somebody types in the page under the layer. */
export function useSeeThrough(layer: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const page = layer.current?.parentElement
    let frame = 0
    let rest: ReturnType<typeof setTimeout> | undefined
    const mark = (line?: DOMRect) => {
      for (const sticker of layer.current?.querySelectorAll('[data-sticker]') ?? []) {
        const { top, bottom } = sticker.getBoundingClientRect()
        sticker.toggleAttribute(
          'data-see-through',
          line !== undefined && top < line.bottom && bottom > line.top,
        )
      }
    }
    const onInput = () => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => mark(writtenLine()))
      clearTimeout(rest)
      rest = setTimeout(mark, restMs)
    }
    page?.addEventListener('input', onInput)
    return () => {
      page?.removeEventListener('input', onInput)
      cancelAnimationFrame(frame)
      clearTimeout(rest)
    }
  }, [layer])
}
