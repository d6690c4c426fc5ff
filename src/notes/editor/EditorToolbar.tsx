import type { ChainedCommands, Editor } from '@tiptap/core'
import { redoDepth, undoDepth } from '@tiptap/pm/history'
import { Selection } from '@tiptap/pm/state'
import { useEditorState } from '@tiptap/react'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import type { IconSlot } from '@/ui/icons/iconSlot.tsx'
import {
  Bold,
  CheckSquare,
  Code,
  Highlighter,
  Italic,
  Link2,
  List,
  ListOrdered,
  ListPlus,
  Minus,
  PenLine,
  Quote,
  Redo2,
  Strikethrough,
  Underline,
  Undo2,
} from '@/ui/icons/icons.tsx'
import styles from './EditorToolbar.module.css'
import { LinkForm } from './LinkForm.tsx'

type Tool = {
  readonly label: string
  readonly icon: IconSlot
  /** The mark or block that shows the button pressed. */
  readonly name?: string
  readonly run: (chain: ChainedCommands) => ChainedCommands
}

const marks: readonly Tool[] = [
  { label: 'Bold (Ctrl+B)', icon: Bold, name: 'bold', run: (chain) => chain.toggleBold() },
  { label: 'Italic (Ctrl+I)', icon: Italic, name: 'italic', run: (chain) => chain.toggleItalic() },
  {
    label: 'Underline (Ctrl+U)',
    icon: Underline,
    name: 'underline',
    run: (chain) => chain.toggleUnderline(),
  },
  { label: 'Strikethrough', icon: Strikethrough, name: 'strike', run: (chain) => chain.toggleStrike() },
  { label: 'Highlight', icon: Highlighter, name: 'highlight', run: (chain) => chain.toggleHighlight() },
]

/** What is put into the text never takes the place of selected words. */
const behindSelection = (chain: ChainedCommands): ChainedCommands =>
  chain.command(({ tr }) => Boolean(tr.setSelection(Selection.near(tr.selection.$to, -1))))

const blocks: readonly Tool[] = [
  { label: 'Bullet list', icon: List, name: 'bulletList', run: (chain) => chain.toggleBulletList() },
  {
    label: 'Numbered list',
    icon: ListOrdered,
    name: 'orderedList',
    run: (chain) => chain.toggleOrderedList(),
  },
  { label: 'Checklist', icon: CheckSquare, name: 'taskList', run: (chain) => chain.toggleTaskList() },
  { label: 'Quote', icon: Quote, name: 'blockquote', run: (chain) => chain.toggleBlockquote() },
  { label: 'Code block', icon: Code, name: 'codeBlock', run: (chain) => chain.toggleCodeBlock() },
  { label: 'Divider', icon: Minus, run: (chain) => behindSelection(chain).setHorizontalRule() },
]
const named = [...marks, ...blocks].flatMap(({ name }) => name ?? [])

const textStyles = [
  { value: 0, label: 'Normal text' },
  { value: 1, label: 'Heading 1' },
  { value: 2, label: 'Heading 2' },
  { value: 3, label: 'Heading 3' },
] as const

type EditorToolbarProps = {
  readonly editor: Editor
  readonly isLinking: boolean
  readonly onLinking: (isLinking: boolean) => void
  readonly onSketch: () => void
  /** Missing where there are no tasks to send to. */
  readonly onSendTaskItem?: ((editor: Editor) => void) | undefined
}

export function EditorToolbar({
  editor,
  isLinking,
  onLinking,
  onSketch,
  onSendTaskItem,
}: EditorToolbarProps) {
  const state = useEditorState({
    editor,
    selector: ({ editor: shown }) => ({
      on: named.filter((name) => shown.isActive(name)),
      level:
        textStyles.find(({ value }) => value > 0 && shown.isActive('heading', { level: value }))?.value ?? 0,
      inLink: shown.isActive('link'),
      inTaskItem: shown.isActive('taskItem'),
      href: String(shown.getAttributes('link').href ?? ''),
      canUndo: undoDepth(shown.state) > 0,
      canRedo: redoDepth(shown.state) > 0,
    }),
  })

  const run = (change: Tool['run']) => change(editor.chain().focus()).run()
  const tool = ({ label, icon, name, run: change }: Tool) => (
    <ToolbarButton
      key={label}
      label={label}
      icon={icon}
      pressed={name === undefined ? undefined : state.on.includes(name)}
      onClick={() => run(change)}
    />
  )

  return (
    <div className={`column ${styles.bar}`}>
      <div role="toolbar" aria-label="Formatting" className={`row ${styles.tools}`}>
        <span className={`row ${styles.group}`}>
          <ToolbarButton
            label="Undo (Ctrl+Z)"
            icon={Undo2}
            disabled={!state.canUndo}
            onClick={() => run((chain) => chain.undo())}
          />
          <ToolbarButton
            label="Redo (Ctrl+Y)"
            icon={Redo2}
            disabled={!state.canRedo}
            onClick={() => run((chain) => chain.redo())}
          />
          <Select
            size="sm"
            aria-label="Text style"
            className={styles.style}
            value={state.level}
            options={textStyles}
            onChange={(value) => {
              const level = textStyles.find((style) => style.value === Number(value))?.value
              run((chain) => (level ? chain.setHeading({ level }) : chain.setParagraph()))
            }}
          />
          {marks.map(tool)}
        </span>
        <span className={`row ${styles.group}`}>
          {blocks.map(tool)}
          <span className={styles.gap} />
          <ToolbarButton
            label="Link (Ctrl+click opens it)"
            icon={Link2}
            pressed={state.inLink}
            onClick={() => onLinking(true)}
          />
          <ToolbarButton label="Sketch: draw with the cursor or a pen" icon={PenLine} onClick={onSketch} />
          {onSendTaskItem && state.inTaskItem && (
            <ToolbarButton
              label="Send this checklist line to Tasks"
              icon={ListPlus}
              data-once
              onClick={() => onSendTaskItem(editor)}
            />
          )}
        </span>
      </div>
      {isLinking && <LinkForm editor={editor} initialAddress={state.href} onClose={() => onLinking(false)} />}
    </div>
  )
}

type ToolbarButtonProps = {
  readonly label: string
  readonly icon: IconSlot
  readonly pressed?: boolean | undefined
  readonly disabled?: boolean
  readonly 'data-once'?: boolean
  readonly onClick: () => void
}

/** Leaves the focus and the selection in the text. */
export function ToolbarButton({ pressed, ...props }: ToolbarButtonProps) {
  return (
    <IconButton {...props} size="sm" aria-pressed={pressed} onMouseDown={(event) => event.preventDefault()} />
  )
}
