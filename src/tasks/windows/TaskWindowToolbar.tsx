/*
 * Shows and changes the settings of one task window: view, search text, filters and sort order. It
 * holds no settings itself; values come in as props, and a change goes out as a partial
 * `TaskWindowPrefs` or, for the search, as text through its own callback. The only state kept here
 * is whether the filter panel is open. The new values show once the parent passes them back.
 */
import type { KeyboardEvent } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Chip } from '@/ui/controls/Chip.tsx'
import { ArrowDown, ArrowUp, Search, SlidersHorizontal, X } from '@/ui/icons/icons.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { usePopover } from '@/ui/menus/usePopover.ts'
import { taskSortOptions, type TaskSortKey } from '../taskRules.ts'
import {
  countFilters,
  taskWindowFilters,
  taskWindowViews,
  type TaskWindowPrefs,
  type TaskWindowView,
} from './taskWindowPrefs.ts'
import styles from './TaskWindowToolbar.module.css'

export type TaskWindowToolbarProps = {
  readonly prefs: TaskWindowPrefs
  /**
   * Receives only the fields that change; the caller has to merge them with the rest.
   */
  readonly onChange: (change: Partial<TaskWindowPrefs>) => void
  readonly query: string
  readonly onQueryChange: (query: string) => void
  /**
   * The panel offers this as "Clear all". The caller decides what it covers; in
   * `TaskWindowContent` that includes the search text.
   */
  readonly onClear: () => void
}

/**
 * Built once on loading, since the sort options do not depend on props. `Select` takes `value`
 * where the rules say `key`.
 */
const sortOptions = taskSortOptions.map(({ key, label }) => ({ value: key, label }))

/**
 * Only the selected tab can be reached with the Tab key; the arrow keys move between tabs and
 * select at the same time.
 */
function ViewTabs({
  view,
  onChange,
}: {
  readonly view: TaskWindowView
  readonly onChange: (view: TaskWindowView) => void
}) {
  const move = (event: KeyboardEvent<HTMLElement>, index: number) => {
    // Any other key gives 0 and is left to the browser, so Enter and Space still click the button.
    const step = event.key === 'ArrowRight' ? 1 : event.key === 'ArrowLeft' ? -1 : 0
    // Adding the length keeps the index from going negative and makes the row wrap. With three
    // views, left from the first is (0 - 1 + 3) % 3 = 2, the last one, and right from the last is
    // 3 % 3 = 0.
    const next = taskWindowViews[(index + step + taskWindowViews.length) % taskWindowViews.length]
    if (step === 0 || !next) return
    event.preventDefault()
    // The buttons are the tab list's direct children in the order of `taskWindowViews`, so an
    // index there finds the button here. Another element between them would send the focus to the
    // wrong one.
    const tabs = event.currentTarget.parentElement?.children
    // The new tab may still have `tabIndex` -1 when it is focused just below; that bars it from
    // the Tab key, not from `focus()`.
    onChange(next.value)
    ;(tabs?.[taskWindowViews.indexOf(next)] as HTMLElement | undefined)?.focus()
  }
  return (
    <div role="tablist" aria-label="View" className={styles.tabs}>
      {taskWindowViews.map(({ value, label, icon: Icon }, index) => (
        <button
          key={value}
          type="button"
          role="tab"
          aria-selected={value === view}
          aria-label={label}
          title={label}
          tabIndex={value === view ? 0 : -1}
          className={`hint inline ${styles.tab}`}
          onClick={() => onChange(value)}
          onKeyDown={(event) => move(event, index)}
        >
          <Icon size={15} />
          <span>{label}</span>
        </button>
      ))}
    </div>
  )
}

/**
 * Opens a panel with one group of chips per filter. A chip takes effect at once and leaves the
 * panel open, so several filters can be set in a row; "Done" merely closes it.
 */
function FilterButton({ prefs, onChange, onClear }: Omit<TaskWindowToolbarProps, 'query' | 'onQueryChange'>) {
  // `ref` encloses both button and panel, while `triggerRef` marks the button alone.
  const { open, setOpen, ref, triggerRef } = usePopover()
  // Shown as a badge, and it keeps the button highlighted while the panel is closed, so active
  // filters stay noticeable.
  const count = countFilters(prefs)
  // On the board, groups marked `boardHides` are left out of the panel; their stored values are
  // not changed by that.
  const groups = taskWindowFilters.filter((group) => prefs.view !== 'board' || !group.boardHides)
  return (
    <div ref={ref} className={styles.filter}>
      <Button
        ref={triggerRef}
        size="sm"
        variant="quiet"
        icon={SlidersHorizontal}
        aria-expanded={open}
        className={open || count > 0 ? styles.on : undefined}
        onClick={() => setOpen(!open)}
      >
        Filter
        {count > 0 && <span className={styles.badge}>{count}</span>}
      </Button>
      {open && (
        <div role="group" aria-label="Filters" className={`column ${styles.panel}`}>
          {groups.map(({ key, label, options }) => (
            <div key={key} role="group" aria-label={label}>
              <p className={`caption ${styles.groupLabel}`}>{label}</p>
              <div className={`wrap ${styles.chips}`}>
                {options.map((option) => (
                  <Chip
                    key={option.value}
                    selected={prefs[key] === option.value}
                    onClick={() => onChange({ [key]: option.value })}
                  >
                    {option.label}
                  </Chip>
                ))}
              </div>
            </div>
          ))}
          <footer className={styles.panelFoot}>
            <Button size="sm" variant="quiet" onClick={onClear}>
              Clear all
            </Button>
            <Button size="sm" onClick={() => setOpen(false)}>
              Done
            </Button>
          </footer>
        </div>
      )}
    </div>
  )
}

export function TaskWindowToolbar({
  prefs,
  onChange,
  query,
  onQueryChange,
  onClear,
}: TaskWindowToolbarProps) {
  // Choosing another sort key also resets `reversed`, as a click on a new column head in the list
  // does. The arrow button beside it changes the direction alone and keeps the key.
  const { sort, reversed } = prefs
  return (
    <div className={`row ${styles.toolbar}`}>
      <ViewTabs view={prefs.view} onChange={(view) => onChange({ view })} />
      <div className={styles.search}>
        <TextInput
          size="sm"
          type="search"
          icon={Search}
          value={query}
          onChange={onQueryChange}
          placeholder="Search"
          aria-label="Search tasks"
        />
        {query && (
          <IconButton
            size="sm"
            icon={X}
            iconSize={14}
            label="Clear search"
            className={styles.clear}
            onClick={() => onQueryChange('')}
          />
        )}
      </div>
      <FilterButton prefs={prefs} onChange={onChange} onClear={onClear} />
      <Select
        size="sm"
        className={styles.sort}
        aria-label="Sort by"
        title={taskSortOptions.find((option) => option.key === sort)?.hint}
        value={sort}
        options={sortOptions}
        onChange={(key) => onChange({ sort: key as TaskSortKey, reversed: false })}
      />
      <IconButton
        size="sm"
        icon={reversed ? ArrowUp : ArrowDown}
        label="Reverse sort order"
        title={reversed ? 'Reversed order' : 'Normal order'}
        tooltip={false}
        aria-pressed={reversed}
        onClick={() => onChange({ reversed: !reversed })}
      />
    </div>
  )
}
