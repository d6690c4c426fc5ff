import { mergeAttributes, Node } from '@tiptap/core'
import { NodeSelection, Plugin } from '@tiptap/pm/state'
import { NodeViewWrapper, ReactNodeViewRenderer, type NodeViewProps } from '@tiptap/react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Pencil, Trash2 } from '@/ui/icons/icons.tsx'
import { writeBehindSketch, insertSketch, type SketchAttributes } from './placeSketch.ts'
import styles from './SketchBlock.module.css'

export type EditedSketch = { readonly pos: number; readonly attrs: SketchAttributes }

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    sketch: { insertSketch: (attributes: SketchAttributes) => ReturnType }
  }
  interface Storage {
    sketch: { onEdit: ((sketch: EditedSketch) => void) | null }
  }
}

/** Only pictures that stand in the text itself: any other would tell its server who reads the note. */
const pictureOf = (figure: HTMLElement): string | null => {
  const source = figure.querySelector('img')?.getAttribute('src')
  return source?.startsWith('data:image/') ? source : null
}

/** The toolkit puts what is typed in the place of what is selected, and a press selects the drawing. */
const keepFromTyping = new Plugin({
  props: {
    handleTextInput({ state, dispatch }, _from, _to, text) {
      const { selection, tr } = state
      if (!(selection instanceof NodeSelection) || selection.node.type.name !== 'sketch') return false
      dispatch(writeBehindSketch(tr, selection.from).insertText(text))
      return true
    },
  },
})

/** A drawing as a block of a text. */
export const SketchExtension = Node.create({
  name: 'sketch',
  group: 'block',
  atom: true,
  draggable: true,
  addStorage: () => ({ onEdit: null }),
  addAttributes: () => ({
    png: { default: null, parseHTML: pictureOf, rendered: false },
    strokes: {
      default: '[]',
      parseHTML: (figure) => figure.getAttribute('data-strokes') ?? '[]',
      renderHTML: ({ strokes }) => ({ 'data-strokes': strokes }),
    },
  }),
  parseHTML: () => [{ tag: 'figure[data-sketch]' }],
  renderHTML: ({ node, HTMLAttributes }) => [
    'figure',
    mergeAttributes(HTMLAttributes, { 'data-sketch': '', class: 'nt-sketch' }),
    ['img', { src: node.attrs.png ?? '', alt: 'Sketch' }],
  ],
  addCommands: () => ({
    insertSketch:
      (attrs) =>
      ({ tr }) => {
        insertSketch(tr, attrs)
        return true
      },
  }),
  addProseMirrorPlugins: () => [keepFromTyping],
  addNodeView: () => ReactNodeViewRenderer(SketchBlock),
})

function SketchBlock({ node, editor, getPos, selected, deleteNode }: NodeViewProps) {
  const { png } = node.attrs
  const edit = () => {
    const pos = getPos()
    if (pos !== undefined)
      editor.storage.sketch.onEdit?.({ pos, attrs: node.attrs as unknown as SketchAttributes })
  }
  return (
    <NodeViewWrapper className={styles.block} data-drag-handle data-selected={selected || undefined}>
      {png ? (
        <img src={png} alt="Sketch" draggable={false} onDoubleClick={edit} />
      ) : (
        <p className={styles.empty}>Empty sketch</p>
      )}
      <div className={styles.actions} contentEditable={false}>
        <Button size="sm" icon={Pencil} onClick={edit}>
          Edit sketch
        </Button>
        <IconButton
          size="sm"
          variant="secondary"
          label="Remove sketch"
          icon={Trash2}
          onClick={() => deleteNode()}
        />
      </div>
    </NodeViewWrapper>
  )
}
