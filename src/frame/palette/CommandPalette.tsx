import { useId, useLayoutEffect, useMemo, useRef, useState, type KeyboardEvent, type MouseEvent } from 'react'
import { createPortal } from 'react-dom'
import { useNavigate } from 'react-router-dom'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import { CornerDownLeft, Search } from '@/ui/icons/icons.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import styles from './CommandPalette.module.css'
import type { PaletteItem } from './paletteItems.ts'
import { findPaletteGroups } from './paletteSearch.ts'
import { usePaletteRows } from './usePaletteRows.ts'

type CommandPaletteProps = { readonly open: boolean; readonly onClose: () => void }

export function CommandPalette({ open, onClose }: CommandPaletteProps) {
  return open ? createPortal(<OpenPalette onClose={onClose} />, document.body) : null
}

type RowProps = {
  readonly id: string
  readonly item: PaletteItem
  readonly active: boolean
  readonly onPoint: () => void
  readonly onRun: () => void
}

function PaletteRow({ id, item, active, onPoint, onRun }: RowProps) {
  const { icon: Icon, label, hint, shortcut } = item
  return (
    <div
      id={id}
      role="option"
      aria-selected={active}
      className={`row ${styles.row}`}
      // Rows that scroll by under a resting pointer must not take the place of the one that the keys chose.
      onPointerMove={onPoint}
      onClick={onRun}
    >
      <Icon size={17} />
      <span className={`truncate grow ${styles.label}`}>{label}</span>
      {hint && <span className={`caption ${styles.hint}`}>{hint}</span>}
      {shortcut ? (
        <Kbd keys={shortcut.split('+')} />
      ) : (
        active && <CornerDownLeft size={15} className={styles.enter} />
      )}
    </div>
  )
}

function OpenPalette({ onClose }: Pick<CommandPaletteProps, 'onClose'>) {
  const navigate = useNavigate()
  const rows = usePaletteRows()
  const [query, setQuery] = useState('')
  const [wanted, setWanted] = useState(0)
  const field = useRef<HTMLInputElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const id = useId()

  const { go, actions, settings } = rows
  const groups = useMemo(
    () => findPaletteGroups({ go, actions, settings }, query),
    [go, actions, settings, query],
  )
  const items = groups.flatMap((group) => group.items)
  const active = Math.max(0, Math.min(wanted, items.length - 1))
  const activeItem = items[active]
  const rowId = (item: PaletteItem) => `${id}-${item.id}`

  useOverlay(box, { onEscape: onClose, takeFocus: () => field.current?.focus() })

  useLayoutEffect(() => {
    const box = list.current
    // Back at the top the first group's name belongs into view as well.
    if (active === 0) box?.scrollTo({ top: 0 })
    else box?.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: 'nearest' })
  }, [active, groups])

  const run = (item: PaletteItem | undefined) => {
    if (!item) return
    onClose()
    if (item.run) item.run()
    else void navigate(item.to, { state: item.state })
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.nativeEvent.isComposing) return
    const last = Math.max(0, items.length - 1)
    const actionsByKey: Readonly<Record<string, () => void>> = {
      ArrowDown: () => setWanted(active >= last ? 0 : active + 1),
      ArrowUp: () => setWanted(active <= 0 ? last : active - 1),
      Home: () => setWanted(0),
      End: () => setWanted(last),
      Enter: () => run(activeItem),
      Tab: () => {},
    }
    const act = Object.hasOwn(actionsByKey, event.key) ? actionsByKey[event.key] : undefined
    if (!act) return
    event.preventDefault()
    event.stopPropagation()
    act()
  }

  const keepFocus = (event: MouseEvent) => {
    if (event.target !== field.current) event.preventDefault()
  }

  return (
    <div
      className={styles.backdrop}
      onMouseDown={(event) => event.target === event.currentTarget && onClose()}
    >
      <div
        ref={box}
        role="dialog"
        aria-modal="true"
        aria-label="Search or jump to"
        className={styles.palette}
        onKeyDown={onKeyDown}
        onMouseDown={keepFocus}
      >
        <div className={`row ${styles.search}`}>
          <Search size={19} />
          <input
            ref={field}
            type="search"
            role="combobox"
            aria-label="Search or jump to"
            aria-expanded="true"
            aria-controls={`${id}-list`}
            aria-activedescendant={activeItem && rowId(activeItem)}
            aria-autocomplete="list"
            placeholder="Search or jump to…"
            spellCheck={false}
            autoComplete="off"
            value={query}
            onChange={(event) => {
              setQuery(event.target.value)
              setWanted(0)
            }}
          />
          <Kbd keys={['Esc']} />
        </div>
        <div ref={list} id={`${id}-list`} role="listbox" aria-label="Results" className={styles.list}>
          {groups.map((group) => (
            <div key={group.id} role="group" aria-labelledby={`${id}-${group.id}`}>
              <div id={`${id}-${group.id}`} role="presentation" className={`caption ${styles.group}`}>
                {group.label}
              </div>
              {group.items.map((item) => (
                <PaletteRow
                  key={item.id}
                  id={rowId(item)}
                  item={item}
                  active={item === activeItem}
                  onPoint={() => setWanted(items.indexOf(item))}
                  onRun={() => run(item)}
                />
              ))}
            </div>
          ))}
        </div>
        {items.length === 0 && rows.complete && (
          <p role="status" className={styles.nothing}>
            Nothing matches &quot;{query.trim()}&quot;. Try a section, an action or a setting.
          </p>
        )}
        <footer className={`row caption ${styles.footer}`}>
          <span className="inline">
            <Kbd keys={['↑', '↓']} /> move
          </span>
          <span className="inline">
            <Kbd keys={['↵']} /> open
          </span>
          {!query && <span className={styles.tip}>Type to find a setting</span>}
        </footer>
      </div>
    </div>
  )
}
