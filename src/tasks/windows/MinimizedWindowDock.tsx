/*
 * Shows minimized windows as a toolbar of chips, each with a peek at its first open tasks. One
 * chip at a time can be reached with Tab, and the arrow keys, Home and End move between them.
 * Restoring and closing are left to the caller; the dock itself remembers only which chip is
 * current.
 */
import { useRef, useState, type KeyboardEvent } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { classes } from '@/ui/page/classes.ts'
import { X } from '@/ui/icons/icons.tsx'
import { CategoryIcon } from '../categories/CategoryIcon.tsx'
import type { TaskCategory } from '../categories/categories.ts'
import type { Task } from '../task.ts'
import type { Point } from './deskRules.ts'
import styles from './MinimizedWindowDock.module.css'

export type DockItem = TaskCategory & {
  /** Open tasks, highest priority first. */
  readonly open: readonly Task[]
}

export type MinimizedWindowDockProps = {
  readonly items: readonly DockItem[]
  /** With the centre of the chip. */
  readonly onRestore: (item: DockItem, from: Point) => void
  readonly onClose: (name: string) => void
  readonly blurred: boolean
}

/**
 * Counts the ellipsis too: a name of 14 characters stays whole, while "Household chores" with 16
 * becomes "Household cho…".
 */
const longestLabel = 14
const peeked = 3

const dockLabel = (name: string): string =>
  name.length > longestLabel ? `${name.slice(0, longestLabel - 1)}…` : name

function Peek({ item }: { readonly item: DockItem }) {
  // Zero or negative when everything fits. Five open tasks show three titles and "+2 more"; two
  // give -1 and no such line.
  const more = item.open.length - peeked
  return (
    <div className={styles.peek} aria-hidden="true">
      <strong>{item.name}</strong>
      {item.open.length === 0 && <p>Nothing open here.</p>}
      {item.open.slice(0, peeked).map((task) => (
        <p key={task.id}>{task.title}</p>
      ))}
      {more > 0 && <p className={styles.rest}>+{more} more</p>}
    </div>
  )
}

export function MinimizedWindowDock({ items, onRestore, onClose, blurred }: MinimizedWindowDockProps) {
  const bar = useRef<HTMLDivElement>(null)
  const [wanted, setWanted] = useState(0)
  // The list can shrink from outside, so the wanted index is held within it. With 2 wanted and two
  // chips left, the last one, 1, takes the Tab stop; otherwise no chip would have it.
  const current = Math.min(wanted, items.length - 1)
  if (items.length === 0) return null

  const focusChip = (index: number) => {
    setWanted(index)
    // Chips are found by their order in the page, which is that of the items. An index past the
    // end focuses nothing.
    bar.current?.querySelectorAll<HTMLElement>('[data-chip]')[index]?.focus()
  }

  const onKeyDown = (event: KeyboardEvent, index: number, name: string) => {
    const count = items.length
    // Both arrows wrap around. Adding the count first keeps the left step from going negative:
    // from 0 of 3 chips, (0 - 1 + 3) % 3 is 2.
    const targets: Readonly<Record<string, number>> = {
      ArrowRight: (index + 1) % count,
      ArrowLeft: (index - 1 + count) % count,
      Home: 0,
      End: count - 1,
    }
    const target = targets[event.key]
    // Compared with undefined because 0 is a valid target.
    if (target !== undefined) {
      event.preventDefault()
      focusChip(target)
    } else if (event.key === 'Delete' || event.key === 'Backspace') {
      event.preventDefault()
      // Before the chip goes, or the focus would fall back to the page.
      focusChip(index === 0 ? 1 : index - 1)
      onClose(name)
      // The focused neighbour was at 1 and moves to 0 once the first chip is gone, so the index
      // follows it. For later chips the neighbour on the left keeps its index.
      if (index === 0) setWanted(0)
    }
  }

  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label="Minimized task windows"
      className={classes(styles.dock, blurred && styles.blurred)}
      inert={blurred}
    >
      {items.map((item, index) => (
        <div key={item.name} className={styles.slot}>
          <Peek item={item} />
          <button
            type="button"
            data-chip
            className={`row name ${styles.chip}`}
            tabIndex={index === current ? 0 : -1}
            aria-label={`Restore ${item.name}, ${countLabel(item.open.length, 'open task')}`}
            onFocus={() => setWanted(index)}
            onKeyDown={(event) => onKeyDown(event, index, item.name)}
            onClick={(event) => {
              // Centre of the chip in viewport coordinates: left 200 and width 120 give x 260.
              const { left, top, width, height } = event.currentTarget.getBoundingClientRect()
              onRestore(item, { x: left + width / 2, y: top + height / 2 })
            }}
          >
            <CategoryIcon value={item.icon} name={item.name} hue={item.hue} size={22} />
            {dockLabel(item.name)} <span className={`caption ${styles.count}`}>{item.open.length}</span>
          </button>
          <button
            type="button"
            className={styles.close}
            tabIndex={-1}
            title="Close window"
            aria-label={`Close ${item.name}`}
            onClick={() => onClose(item.name)}
          >
            <X size={11} strokeWidth={2.5} />
          </button>
        </div>
      ))}
    </div>
  )
}
