import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { goBehindSketch, type EditedSketch } from '../sketch/SketchExtension.tsx'
import { SketchModal, type SavedSketch } from '../sketch/SketchModal.tsx'

type PlacedSketch = { readonly node: Node; readonly pos: number }

function sketchesIn({ state }: Editor): readonly PlacedSketch[] {
  const found: PlacedSketch[] = []
  state.doc.descendants((node, pos) => {
    if (node.type.name === 'sketch') found.push({ node, pos })
  })
  return found
}

const attributesOf = ({ strokes, png }: SavedSketch) => ({ strokes: JSON.stringify(strokes), png })

/** Answers whether there was a drawing at that place. */
const replaceSketch = (editor: Editor, pos: number, sketch: SavedSketch): boolean =>
  editor
    .chain()
    .command(({ tr }) => {
      if (tr.doc.nodeAt(pos)?.type.name !== 'sketch') return false
      tr.setNodeMarkup(pos, undefined, attributesOf(sketch))
      return true
    })
    .run()

type SketchDialogProps = {
  readonly editor: Editor
  readonly sketch: EditedSketch | 'new' | null
  readonly onClose: () => void
}

/** Draws a block of the text, a new one or one that is there. */
export function SketchDialog({ editor, sketch, onClose }: SketchDialogProps) {
  const save = (drawn: SavedSketch) => {
    const before = new Set(sketchesIn(editor).map(({ node }) => node))
    if (sketch === 'new') editor.chain().focus().insertSketch(attributesOf(drawn)).run()
    else if (sketch && replaceSketch(editor, sketch.pos, drawn)) {
      editor.view.dispatch(goBehindSketch(editor.state.tr, sketch.pos))
      editor.commands.focus()
    }
    onClose()

    let saved = sketchesIn(editor).find(({ node }) => !before.has(node))?.node
    return (again: SavedSketch) => {
      // Typing may have moved it since, or another note may be open.
      const place = editor.isDestroyed ? undefined : sketchesIn(editor).find(({ node }) => node === saved)
      if (!place || !replaceSketch(editor, place.pos, again)) throw new Error('The drawing is gone.')
      saved = editor.state.doc.nodeAt(place.pos) ?? undefined
    }
  }
  return (
    <SketchModal
      isOpen={sketch !== null}
      initialStrokes={sketch && sketch !== 'new' ? sketch.attrs.strokes : '[]'}
      onClose={onClose}
      onSave={save}
    />
  )
}
