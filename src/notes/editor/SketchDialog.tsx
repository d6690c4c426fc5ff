import { useRef } from 'react'
import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import type { EditorState } from '@tiptap/pm/state'
import { changeSketch, insertSketch } from '../sketch/placeSketch.ts'
import type { EditedSketch } from '../sketch/SketchExtension.tsx'
import { SketchModal } from '../sketch/SketchModal.tsx'
import { withPicture, type SavedSketch, type SketchStroke } from '../sketch/strokes.ts'

type PlacedSketch = { readonly node: Node; readonly pos: number }

function sketchesIn({ state }: Editor): readonly PlacedSketch[] {
  const found: PlacedSketch[] = []
  state.doc.descendants((node, pos) => {
    if (node.type.name === 'sketch') found.push({ node, pos })
  })
  return found
}

const attributesOf = ({ strokes, png }: SavedSketch) => ({ strokes: JSON.stringify(strokes), png })

type SketchDialogProps = {
  readonly editor: Editor
  readonly sketch: EditedSketch | 'new' | null
  /**
   * Takes the text with what is drawn so far, to be saved like any other words: a diary that locks, or a PC that goes
   * out, finds the drawing in its place. The editor itself gets it with "Done".
   */
  readonly onText: (readText: () => Node) => void
  readonly onClose: () => void
}

/** Draws a block of the text, a new one or one that is there. */
export function SketchDialog({ editor, sketch, onText, onClose }: SketchDialogProps) {
  const isInSavedText = useRef(false)

  const place = ({ tr }: EditorState, drawn: SavedSketch) =>
    sketch && sketch !== 'new'
      ? changeSketch(tr, sketch.pos, attributesOf(drawn))
      : insertSketch(tr, attributesOf(drawn))

  const draw = (strokes: readonly SketchStroke[]) => {
    if (editor.isDestroyed) throw new Error('The text is no longer open.')
    const { state } = editor
    let text: Node | undefined
    isInSavedText.current = true
    // One without a stroke leaves nothing behind.
    if (sketch === 'new' && strokes.length === 0) text = state.doc
    onText(() => (text ??= place(state, withPicture(strokes)).doc))
  }

  const close = () => {
    // The question before it may have outlived the text.
    if (isInSavedText.current && !editor.isDestroyed) {
      const { doc } = editor.state
      onText(() => doc)
    }
    isInSavedText.current = false
    onClose()
  }

  const save = (drawn: SavedSketch) => {
    const before = new Set(sketchesIn(editor).map(({ node }) => node))
    editor.view.dispatch(place(editor.state, drawn))
    editor.commands.focus()
    isInSavedText.current = false
    onClose()

    let saved = sketchesIn(editor).find(({ node }) => !before.has(node))?.node
    return (again: SavedSketch) => {
      // Typing may have moved it since, or another note may be open.
      const now = editor.isDestroyed ? undefined : sketchesIn(editor).find(({ node }) => node === saved)
      if (!now) throw new Error('The drawing is gone.')
      editor.view.dispatch(editor.state.tr.setNodeMarkup(now.pos, undefined, attributesOf(again)))
      saved = editor.state.doc.nodeAt(now.pos) ?? undefined
    }
  }
  return (
    <SketchModal
      isOpen={sketch !== null}
      initialStrokes={sketch && sketch !== 'new' ? sketch.attrs.strokes : '[]'}
      onDraw={draw}
      onClose={close}
      onSave={save}
    />
  )
}
