import { useMemo, useRef, useState } from 'react'
import type { Editor } from '@tiptap/core'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import type { IconSlot } from '@/ui/icons/iconSlot.tsx'
import { StickyNote } from '@/ui/icons/icons.tsx'
import type { Rect } from '@/ui/menus/placement.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import type { Note } from '../note.ts'
import { noteAddress } from '../note.ts'
import { searchText } from '../noteText.ts'
import { findSlashItems, type SlashItem } from './slashItems.ts'
import { findTrigger } from './triggers.ts'

export type LinkableNote = Pick<Note, 'id' | 'title' | 'plain_text' | 'trashed_at'>

export type OpenMenu = {
  readonly kind: 'blocks' | 'notes'
  readonly query: string
  /** Where the sign stands in the text. */
  readonly from: number
  /** The written line, from the sign on: the menu must not lie over it. */
  readonly line: Rect
  readonly index: number
}

export type MenuEntry = {
  readonly id: string
  readonly label: string
  readonly hint: string
  readonly icon: IconSlot
  readonly pick: (editor: Editor) => void
}

const mostNotes = 8
/** As far back as a sign is looked for. */
const reach = 60

type EditorMenuOptions = {
  readonly notes: readonly LinkableNote[]
  readonly currentId: string | undefined
  readonly allowNoteLinks: boolean
  readonly onSketch: () => void
}

const blockEntry = (item: SlashItem, onSketch: () => void): MenuEntry => ({
  ...item,
  pick: (editor) => (item.run ? item.run(editor.chain().focus()).run() : onSketch()),
})

function noteEntry({ id, title, plain_text }: LinkableNote): MenuEntry {
  const label = title || 'Untitled note'
  const marks = [{ type: 'link', attrs: { href: noteAddress(id) } }]
  return {
    id,
    label,
    hint: plain_text.slice(0, 40),
    icon: StickyNote,
    pick: (editor) =>
      editor
        .chain()
        .focus()
        .insertContent([
          { type: 'text', text: label, marks },
          { type: 'text', text: ' ' },
        ])
        .unsetMark('link')
        .run(),
  }
}

/** The menus that open while "/" or "[[" is typed. */
export function useEditorMenu({ notes, currentId, allowNoteLinks, onSketch }: EditorMenuOptions) {
  const [menu, setMenu] = useState<OpenMenu | null>(null)
  /** Closed with Escape: its sign may stay in the text without opening it again. */
  const dismissed = useRef<number | null>(null)

  const entries = useMemo((): readonly MenuEntry[] => {
    if (!menu) return []
    if (menu.kind === 'blocks')
      return findSlashItems(menu.query, allowNoteLinks).map((item) => blockEntry(item, onSketch))
    const words = menu.query.trim().toLowerCase()
    const found: LinkableNote[] = []
    for (const note of notes) {
      if (found.length === mostNotes) break
      if (note.id === currentId || note.trashed_at) continue
      if (searchText(note).includes(words)) found.push(note)
    }
    return found.map(noteEntry)
  }, [menu, notes, currentId, allowNoteLinks, onSketch])

  // No block of that name shows nothing, and then takes no keys either.
  useEscape(menu?.kind === 'notes' || entries.length > 0, () => {
    dismissed.current = menu?.from ?? null
    setMenu(null)
  })

  const pick = (editor: Editor, entry: MenuEntry) => {
    if (!menu) return
    setMenu(null)
    editor.chain().focus().deleteRange({ from: menu.from, to: editor.state.selection.from }).run()
    entry.pick(editor)
  }

  const latest = useLatest({ menu, entries, pick, allowNoteLinks })

  const [handlers] = useState(() => ({
    /** After every change of the text or the caret. Only typing opens a menu: a caret that passes by wants none. */
    detect(editor: Editor, isTyped: boolean): void {
      const { $from, empty } = editor.state.selection
      const { parent, parentOffset, pos } = $from
      const isText = empty && parent.isTextblock && !parent.type.spec.code
      const trigger =
        isText &&
        findTrigger(
          parent.textBetween(Math.max(0, parentOffset - reach), parentOffset, undefined, '\uFFFC'),
          latest.current.allowNoteLinks,
        )
      if (!trigger) {
        if (isText) dismissed.current = null
        setMenu(null)
        return
      }
      const from = pos - trigger.length
      if (from === dismissed.current) {
        setMenu(null)
        return
      }
      const { left, top } = editor.view.coordsAtPos(from)
      const line = { left, right: left, top, bottom: editor.view.coordsAtPos(pos).bottom }
      const { kind, query } = trigger
      setMenu((before) => {
        const isOpen = before?.kind === kind && before.from === from
        return isOpen || isTyped ? { kind, query, from, line, index: isOpen ? before.index : 0 } : null
      })
    },
    close: () => setMenu(null),
    /** Answers whether the key was meant for the menu. */
    onKeyDown(editor: Editor, event: KeyboardEvent): boolean {
      const { menu: open, entries: shown, pick: choose } = latest.current
      if (!open || shown.length === 0 || event.isComposing) return false
      const last = shown.length - 1
      switch (event.key) {
        case 'ArrowDown':
          setMenu({ ...open, index: Math.min(last, open.index + 1) })
          return true
        case 'ArrowUp':
          setMenu({ ...open, index: Math.max(0, Math.min(last, open.index) - 1) })
          return true
        case 'Enter':
        case 'Tab':
          choose(editor, shown[open.index] ?? shown[0]!)
          return true
        default:
          return false
      }
    },
  }))

  return {
    menu,
    entries,
    pick,
    highlight: (index: number) => menu && setMenu({ ...menu, index }),
    ...handlers,
  }
}
