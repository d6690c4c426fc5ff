import { findParentNode, type Editor, type EditorOptions } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { useEditor, useEditorState } from '@tiptap/react'
import { type ReactNode, useCallback, useEffect, useEffectEvent, useState } from 'react'
import { countLabel, oneLine } from '@/dates/dates.ts'
import { useSpellcheckSetting } from '@/settings/useSpellcheckSetting.ts'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { isTextField } from '@/ui/page/typingTarget.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import { usePainted } from '@/ui/page/usePainted.ts'
import type { EditedSketch } from '../sketch/SketchExtension.tsx'
import type { TextBlock } from '../textBlocks.ts'
import { isSafeAddress } from './addresses.ts'
import { EditorMenu } from './EditorMenu.tsx'
import { caretPlace, leaveCaret } from './caretPlace.ts'
import { copiedText, pastedText } from './copiedText.ts'
import { blocksOf, countWords, editorExtensions, htmlOf } from './editorSchema.ts'
import { EditorText } from './EditorText.tsx'
import { EditorToolbar } from './EditorToolbar.tsx'
import styles from './NoteEditor.module.css'
import { readablePaste } from './pastedHtml.ts'
import { refusePictures } from './refusedPictures.ts'
import { replaceText } from './replaceText.ts'
import { SketchDialog } from './SketchDialog.tsx'
import { tabHint } from './textExit.ts'
import { useEditorMenu, type LinkableNote } from './useEditorMenu.ts'

export type NoteEditorProps = {
  /**
   * The HTML as it was typed last, read when the editor comes up. Another object is a text from elsewhere: it takes the
   * place of the old one under the caret.
   */
  readonly text: { readonly read: () => string }
  /** After every change. Reading the text costs something when it is long, so it is read by who needs it. */
  readonly onChange: (readHtml: () => string, readBlocks: () => readonly TextBlock[]) => void
  /** Once the text stands and the page has a moment to spare. */
  readonly onOpened?: (readBlocks: () => readonly TextBlock[]) => void
  /** The caret waits where the writing begins or was left, and here the focus does too. */
  readonly takesCaret?: boolean
  /** Offered after "[[". */
  readonly notes?: readonly LinkableNote[]
  readonly currentId?: string
  readonly onOpenNote?: (id: string) => void
  readonly onSendTaskItem?: (line: string) => void
  readonly placeholder?: string
  readonly allowNoteLinks?: boolean
  /** Drawn in the page after and before the text. */
  readonly overlay?: ReactNode
  readonly header?: ReactNode
}

const noNotes: readonly LinkableNote[] = []

/** A plain press on a web link only places the caret. Answers whether the press was on a link. */
function pressLink(event: MouseEvent, openNote: ((id: string) => void) | undefined): boolean {
  const link = event.target instanceof Element ? event.target.closest('a[href]') : null
  if (!link) return false
  event.preventDefault()
  const address = link.getAttribute('href') ?? ''
  const [, noteId] = /^note:\/\/(.+)$/i.exec(address) ?? []
  if (noteId) openNote?.(noteId)
  else if (isSafeAddress(address) && (event.ctrlKey || event.metaKey))
    window.open(address, '_blank', 'noopener,noreferrer')
  return true
}

/** One line without a letter; the toolkit's own answer looks through the whole text after every key. */
const isBlank = ({ content, firstChild }: Node): boolean =>
  content.size === 2 && firstChild?.isTextblock === true

/** The editor comes a moment after its page: by then somebody may be typing a title, whose other half it would get. */
const isWritingBeside = (text: HTMLElement): boolean =>
  isTextField(document.activeElement) && Boolean(document.activeElement?.closest('article')?.contains(text))

const isLinkKey = ({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): boolean =>
  key.toLowerCase() === 'k' && (ctrlKey || metaKey) && !altKey && !shiftKey

/** The whole checklist line in which the caret stands, with the lines below it that belong to it. */
function taskLineAtCaret({ state }: Editor): string {
  const item = findParentNode(({ type }) => type.name === 'taskItem')(state.selection)?.node
  return item ? oneLine(item.textBetween(0, item.content.size, ' ', ' ')) : ''
}

export function NoteEditor({
  text,
  onChange,
  takesCaret = false,
  notes = noNotes,
  currentId,
  onOpened,
  onOpenNote,
  onSendTaskItem,
  placeholder = 'Start writing, or type / for blocks',
  allowNoteLinks = true,
  overlay,
  header,
}: NoteEditorProps) {
  const [sketch, setSketch] = useState<EditedSketch | 'new' | null>(null)
  const drawNew = useCallback(() => setSketch('new'), [])
  const [isLinking, setLinking] = useState(false)
  const menu = useEditorMenu({ notes, currentId, allowNoteLinks, onSketch: drawNew })
  const spellCheck = useSpellcheckSetting()
  const latest = useLatest({ onChange, onOpenNote })

  const tell = (readText: () => Node) =>
    latest.current.onChange(
      () => htmlOf(readText()),
      () => blocksOf(readText()),
    )

  /** New ones would make the editor draw its whole text again. */
  const [editorProps] = useState((): EditorOptions['editorProps'] => ({
    attributes: {
      'aria-label': 'Text',
      'aria-description': tabHint,
      dir: 'auto',
      role: 'textbox',
      'aria-multiline': 'true',
    },
    handleKeyDown(view, event) {
      if (!isLinkKey(event)) return menu.onKeyDown(editorOf(view.dom), event)
      setLinking(true)
      return true
    },
    clipboardTextSerializer: (_, { state }) => copiedText(state),
    clipboardTextParser: pastedText,
    transformPastedHTML: readablePaste,
    handlePaste: (_, event) => refusePictures(event.clipboardData),
    handleDrop: (_, event) => refusePictures(event.dataTransfer),
    handleDOMEvents: { click: (_, event) => pressLink(event, latest.current.onOpenNote) },
  }))
  const [begun] = useState(() => ({ text, html: text.read() }))
  const editor = useEditor({
    // `EditorText` gives it its place.
    element: null,
    extensions: editorExtensions,
    content: begun.html,
    // A space is a word of the writer; between blocks it is only how the HTML was written.
    parseOptions: { preserveWhitespace: true },
    editorProps,
    onCreate: ({ editor: created }) => {
      created.storage.sketch.onEdit = setSketch
    },
    onUpdate: ({ editor: changed }) => {
      const { doc } = changed.state
      tell(() => doc)
    },
    onTransaction: ({ editor: changed, transaction }) => {
      if (transaction.docChanged || transaction.selectionSet)
        menu.detect(changed, transaction.docChanged && changed.isFocused)
    },
    onBlur: menu.close,
  })
  const leave = useEffectEvent((left: Editor) => leaveCaret(text, left.state))
  // The toolkit destroys an editor whose page is slow to mount, and draws again with a new one.
  useEffect(() => {
    if (editor.isDestroyed) return
    const { tr } = editor.state
    // A text that is only opened stays as it is.
    editor.view.dispatch(tr.setSelection(caretPlace(begun.text, tr.doc)).setMeta('skipTrailingNode', true))
    return () => leave(editor)
  }, [editor, begun])
  useEffect(() => {
    if (!takesCaret || editor.isDestroyed) return
    const frame = requestAnimationFrame(() => {
      if (!editor.isDestroyed && !isWritingBeside(editor.view.dom)) editor.view.focus()
    })
    return () => cancelAnimationFrame(frame)
  }, [editor, takesCaret])
  useEffect(() => {
    if (text !== begun.text) replaceText(editor, text.read())
  }, [editor, text, begun])
  const tellOpened = useEffectEvent(() => onOpened?.(() => blocksOf(editor.state.doc)))
  useEffect(() => {
    const request = requestIdleCallback(tellOpened)
    return () => cancelIdleCallback(request)
  }, [])
  const isPainted = usePainted()
  const isEmpty = useEditorState({ editor, selector: ({ editor: shown }) => isBlank(shown.state.doc) })

  return (
    <div className={`column ${styles.editor}`}>
      <EditorToolbar
        editor={editor}
        isLinking={isLinking}
        onLinking={setLinking}
        onSketch={drawNew}
        onSendTaskItem={
          onSendTaskItem &&
          ((current) => {
            const line = taskLineAtCaret(current)
            if (line) onSendTaskItem(line)
          })
        }
      />
      <div
        className={styles.scroller}
        onScroll={() => menu.menu && menu.detect(editor, false)}
        onMouseDown={(event) => {
          if (event.target !== event.currentTarget) return
          event.preventDefault()
          editor.commands.focus('end')
        }}
      >
        <div className={styles.sheet}>
          {header}
          <EditorText
            editor={editor}
            className={styles.text}
            spellCheck={spellCheck}
            data-placeholder={isEmpty ? placeholder : undefined}
            data-opening={(!isPainted && !takesCaret) || undefined}
          />
          {overlay}
        </div>
      </div>
      <footer className={`row caption ${styles.footer}`}>
        <WordCount editor={editor} />
        <span>
          Type <Kbd keys={['/']} /> for blocks
          {allowNoteLinks && (
            <>
              {' · '}
              <Kbd keys={['[[']} /> to link a note
            </>
          )}
        </span>
      </footer>
      {menu.menu && (
        <EditorMenu
          menu={menu.menu}
          entries={menu.entries}
          onHighlight={menu.highlight}
          onPick={(entry) => menu.pick(editor, entry)}
        />
      )}
      <SketchDialog editor={editor} sketch={sketch} onText={tell} onClose={() => setSketch(null)} />
    </div>
  )
}

/** The toolkit leaves the editor on its element. */
const editorOf = (element: HTMLElement): Editor => (element as HTMLElement & { editor: Editor }).editor

/** Counting a long text takes longer than a key may. */
const countDelayMs = 250

function WordCount({ editor }: { readonly editor: Editor }) {
  const [count, setCount] = useState(() => countWords(editor.state.doc))
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const countSoon = () => {
      clearTimeout(timer)
      timer = setTimeout(() => setCount(countWords(editor.state.doc)), countDelayMs)
    }
    editor.on('transaction', countSoon)
    return () => {
      clearTimeout(timer)
      editor.off('transaction', countSoon)
    }
  }, [editor])
  return <span>{countLabel(count, 'word')}</span>
}
