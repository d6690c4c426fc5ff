import { useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { drawIcon } from '@/ui/icons/iconSlot.tsx'
import styles from './EditorMenu.module.css'
import type { MenuEntry, OpenMenu } from './useEditorMenu.ts'

type EditorMenuProps = {
  readonly menu: OpenMenu
  readonly entries: readonly MenuEntry[]
  readonly onHighlight: (index: number) => void
  readonly onPick: (entry: MenuEntry) => void
}

const width = 300
const height = 320

export function EditorMenu({ menu, entries, onHighlight, onPick }: EditorMenuProps) {
  const list = useRef<HTMLDivElement>(null)
  const index = entries[menu.index] ? menu.index : 0
  useEffect(() => {
    list.current?.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: 'nearest' })
  }, [index])

  if (entries.length === 0)
    return menu.kind === 'notes'
      ? createPortal(
          <div className={styles.none} role="status" style={{ left: menu.left, top: menu.top }}>
            No notes match "{menu.query}"
          </div>,
          document.body,
        )
      : null

  const place = {
    left: Math.max(8, Math.min(menu.left, window.innerWidth - width)),
    top: Math.max(8, Math.min(menu.top, window.innerHeight - height)),
  }
  const title = menu.kind === 'blocks' ? 'Insert block' : 'Link to a note'
  return createPortal(
    <div ref={list} className={styles.menu} style={place} role="listbox" aria-label={title} tabIndex={0}>
      <p className={`caption ${styles.title}`}>{title}</p>
      {entries.map((entry, at) => (
        <div
          key={entry.id}
          role="option"
          aria-selected={at === index}
          className={`row ${styles.entry}`}
          onMouseMove={() => at !== index && onHighlight(at)}
          onMouseDown={(event) => {
            // The caret stays in the text.
            event.preventDefault()
            onPick(entry)
          }}
        >
          <span className={styles.icon}>{drawIcon(entry.icon, 16)}</span>
          <span className={`truncate ${styles.label}`}>{entry.label}</span>
          <span className={`truncate caption ${styles.hint}`}>{entry.hint}</span>
        </div>
      ))}
    </div>,
    document.body,
  )
}
