import { Selection, type Transaction } from '@tiptap/pm/state'
import { insertPoint } from '@tiptap/pm/transform'

export type SketchAttributes = { readonly png: string | null; readonly strokes: string }

export const isSketchAt = ({ doc }: Transaction, pos: number): boolean =>
  doc.nodeAt(pos)?.type.name === 'sketch'

/** Puts the caret into the next line behind the drawing at `pos`, and makes one where there is none. */
export function goBehindSketch(tr: Transaction, pos: number): Transaction {
  const end = pos + tr.doc.nodeAt(pos)!.nodeSize
  const next = () => Selection.findFrom(tr.doc.resolve(end), 1, true)
  if (!next()) tr.insert(end, tr.doc.type.schema.nodes.paragraph!.create())
  return tr.setSelection(next()!).scrollIntoView()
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
  return goBehindSketch(tr.insert(pos, sketch.create(attributes)), pos)
}

/** Draws the one at `pos` anew. Where another PC has changed the text meanwhile, the drawing becomes one of its own. */
export const changeSketch = (tr: Transaction, pos: number, attributes: SketchAttributes): Transaction =>
  isSketchAt(tr, pos)
    ? goBehindSketch(tr.setNodeMarkup(pos, undefined, attributes), pos)
    : insertSketch(tr, attributes)
