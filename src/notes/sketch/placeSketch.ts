import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state'
import { insertPoint } from '@tiptap/pm/transform'

export type SketchAttributes = { readonly png: string | null; readonly strokes: string }

/** Puts the caret behind the drawing at `pos`, into a line of its own: the next one may be a heading, or full of words. */
export function writeBehindSketch(tr: Transaction, pos: number): Transaction {
  const next = tr.doc.nodeAt(pos + 1)
  if (next?.type.name !== 'paragraph' || next.childCount > 0)
    tr.insert(pos + 1, tr.doc.type.schema.nodes.paragraph!.create())
  return tr.setSelection(TextSelection.create(tr.doc, pos + 2)).scrollIntoView()
}

/** A new drawing stands behind what is selected, and never takes its place. The writing goes on behind it. */
export function insertSketch(tr: Transaction, attributes: SketchAttributes): Transaction {
  const { to } = tr.selection
  const sketch = tr.doc.type.schema.nodes.sketch!
  let pos = insertPoint(tr.doc, to, sketch)
  if (pos === null) {
    tr.split(to)
    pos = to + 1
  }
  return writeBehindSketch(tr.insert(pos, sketch.create(attributes)), pos)
}

/** Draws the one at `pos` anew. Where another PC has changed the text meanwhile, the drawing becomes one of its own. */
export function changeSketch(tr: Transaction, pos: number, attributes: SketchAttributes): Transaction {
  if (tr.doc.nodeAt(pos)?.type.name !== 'sketch') return insertSketch(tr, attributes)
  tr.setNodeMarkup(pos, undefined, attributes)
  return tr.setSelection(Selection.near(tr.doc.resolve(pos + 1)))
}
