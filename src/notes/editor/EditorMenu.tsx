import { useEffect, useLayoutEffect, useRef, useState, type HTMLAttributes } from 'react'
import { createPortal } from 'react-dom'
import { drawIcon } from '@/ui/icons/iconSlot.tsx'
import { menuRule, placeBeside, windowRoom, type Place } from '@/ui/menus/placement.ts'
import styles from './EditorMenu.module.css'
import type { MenuEntry, OpenMenu } from './useEditorMenu.ts'

type EditorMenuProps = {
  readonly menu: OpenMenu
  readonly entries: readonly MenuEntry[]
  readonly onHighlight: (index: number) => void
  readonly onPick: (entry: MenuEntry) => void
}

type BesideLineProps = HTMLAttributes<HTMLDivElement> & {
  readonly line: OpenMenu['line']
  /** Another number of entries has another height. */
  readonly count: number
}

/** Under the written line, or above it where there is no room; it doesn't change sides while it shrinks. */
function BesideLine({ line, count, ...rest }: BesideLineProps) {
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<Place | null>(null)
  useLayoutEffect(() => {
    const { offsetWidth: width, offsetHeight: height } = box.current!
    setPlace((before) =>
      placeBeside(line, { width, height }, windowRoom(), {
        ...menuRule('start'),
        sides: before?.side === 'top' ? ['top', 'bottom'] : ['bottom', 'top'],
        flips: false,
      }),
    )
  }, [line, count])
  const style = place ? { left: place.left, top: place.top } : { left: 0, top: 0 }
  return createPortal(<div {...rest} ref={box} style={style} />, document.body)
}

export function EditorMenu({ menu, entries, onHighlight, onPick }: EditorMenuProps) {
  const index = entries[menu.index] ? menu.index : 0
  const chosen = useRef<HTMLDivElement>(null)
  useEffect(() => {
    chosen.current?.scrollIntoView({ block: 'nearest' })
  }, [index])

  if (entries.length === 0)
    return menu.kind === 'notes' ? (
      <BesideLine line={menu.line} count={0} className={styles.none} role="status">
        No notes match "{menu.query}"
      </BesideLine>
    ) : null

  const title = menu.kind === 'blocks' ? 'Insert block' : 'Link to a note'
  return (
    <BesideLine
      line={menu.line}
      count={entries.length}
      className={styles.menu}
      role="listbox"
      aria-label={title}
      tabIndex={0}
      // The caret stays in the text, also when the heading or the scroll bar is pressed.
      onMouseDown={(event) => event.preventDefault()}
    >
      <p className={`caption ${styles.title}`}>{title}</p>
      {entries.map((entry, at) => (
        <div
          key={entry.id}
          ref={at === index ? chosen : undefined}
          role="option"
          aria-selected={at === index}
          className={`row ${styles.entry}`}
          onMouseMove={() => at !== index && onHighlight(at)}
          onMouseDown={() => onPick(entry)}
        >
          <span className={styles.icon}>{drawIcon(entry.icon, 16)}</span>
          <span className={`truncate ${styles.label}`}>{entry.label}</span>
          <span className={`truncate caption ${styles.hint}`}>{entry.hint}</span>
        </div>
      ))}
    </BesideLine>
  )
}
