import type { Node } from '@tiptap/pm/model'
import { Selection, TextSelection, type EditorState } from '@tiptap/pm/state'

/** Where the caret stood when an editor of an open text went off the screen. */
const places = new WeakMap<object, number>()

export const leaveCaret = (text: object, { selection }: EditorState): void =>
  void places.set(text, selection.head)

/** Where the writing goes on, or else begins: at the end of the first line that is no heading. */
export function caretPlace(text: object, doc: Node): Selection {
  const place = places.get(text)
  if (place !== undefined) return Selection.near(doc.resolve(Math.min(place, doc.content.size)))
  let start: Selection | undefined
  doc.descendants((block, pos) => {
    if (block.isTextblock && block.type.name !== 'heading')
      start ??= TextSelection.create(doc, pos + 1 + block.content.size)
    return !start
  })
  return start ?? Selection.atEnd(doc)
}
