import { useEffect, useRef, type KeyboardEvent, type MouseEvent } from 'react'
import { flushSync } from 'react-dom'
import { drawIcon } from '../icons/iconSlot.tsx'
import { Check } from '../icons/icons.tsx'
import { findByTyping, type MenuAction, type MenuSegments, type ShownMenuItem } from './menuItems.ts'
import styles from './MenuPanel.module.css'
import type { PlaceRule } from './placement.ts'
import { Popover } from './Popover.tsx'
import type { PopoverAnchor } from './useAnchoredPlace.ts'

const typingPause = 600

type MenuPanelProps = {
  readonly items: readonly ShownMenuItem[]
  readonly name: string
  readonly caption?: string | undefined
  readonly anchor: PopoverAnchor
  readonly rule: PlaceRule
  readonly focusFirst: boolean
  readonly onClose: () => void
}

const enabledItems = (menu: HTMLElement) => [
  ...menu.querySelectorAll<HTMLElement>('[role^="menuitem"]:not([aria-disabled="true"])'),
]

export function MenuPanel({ items, name, caption, anchor, rule, focusFirst, onClose }: MenuPanelProps) {
  const typing = useRef<{ text: string; timer?: number }>({ text: '' })
  useEffect(() => {
    const typed = typing.current
    return () => window.clearTimeout(typed.timer)
  }, [])

  /** The focus is back on the trigger before a dialog that the choice opens remembers where it was. */
  const closeAnd = (run: () => unknown) => {
    flushSync(onClose)
    run()
  }

  const typeAhead = (key: string, targets: readonly HTMLElement[], current: number) => {
    window.clearTimeout(typing.current.timer)
    typing.current.text += key.toLowerCase()
    typing.current.timer = window.setTimeout(() => (typing.current.text = ''), typingPause)
    const labels = targets.map((target) => target.dataset.search ?? '')
    targets[findByTyping(labels, current, typing.current.text)]?.focus()
  }

  // Otherwise their column would stand empty.
  const hasIcons = items.some((item) => item !== 'divider' && !item.type && item.icon)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    event.stopPropagation()
    if (event.key === 'Tab') {
      onClose()
      return
    }
    const targets = enabledItems(event.currentTarget)
    const current = targets.indexOf(document.activeElement as HTMLElement)
    const last = targets.length - 1
    const goTo: Readonly<Record<string, number>> = {
      ArrowDown: current >= last ? 0 : current + 1,
      ArrowRight: current >= last ? 0 : current + 1,
      ArrowUp: current <= 0 ? last : current - 1,
      ArrowLeft: current <= 0 ? last : current - 1,
      Home: 0,
      End: last,
    }
    const next = goTo[event.key]
    if (next !== undefined) {
      event.preventDefault()
      targets[next]?.focus()
    } else if (
      event.key.length === 1 &&
      event.key !== ' ' &&
      !event.ctrlKey &&
      !event.metaKey &&
      !event.altKey
    )
      typeAhead(event.key, targets, current)
  }

  return (
    <Popover
      role="menu"
      aria-label={name}
      anchor={anchor}
      rule={rule}
      firstFocus={(menu) => (focusFirst ? enabledItems(menu)[0] : menu)}
      className={styles.menu}
      onClose={onClose}
      onKeyDown={onKeyDown}
      onContextMenu={(event: MouseEvent) => {
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      {caption && (
        <div className={`truncate caption ${styles.caption}`} role="presentation">
          {caption}
        </div>
      )}
      {items.map((item, index) => {
        if (item === 'divider') return <div key={index} role="separator" className={styles.divider} />
        if (item.type === 'heading')
          return (
            <div key={index} role="presentation" className={`truncate caption ${styles.caption}`}>
              {item.label}
            </div>
          )
        if (item.type === 'segmented')
          return (
            <Segments
              key={index}
              item={item}
              onPick={(value) => closeAnd(() => value !== item.value && item.onChange(value))}
            />
          )
        return (
          <ActionRow
            key={index}
            item={item}
            hasIcons={hasIcons}
            onChoose={() => !item.disabled && closeAnd(() => (item.onSelect ?? item.onClick)?.())}
          />
        )
      })}
    </Popover>
  )
}

function ActionRow({
  item,
  hasIcons,
  onChoose,
}: {
  readonly item: MenuAction
  readonly hasIcons: boolean
  readonly onChoose: () => void
}) {
  const isCheck = item.checked !== undefined
  return (
    <button
      type="button"
      role={isCheck ? 'menuitemcheckbox' : 'menuitem'}
      aria-checked={isCheck ? item.checked : undefined}
      aria-disabled={item.disabled || undefined}
      tabIndex={-1}
      data-search={item.label}
      className={`row ${styles.item}`}
      data-danger={item.danger || undefined}
      onClick={onChoose}
    >
      {hasIcons && <span className={`centred ${styles.icon}`}>{drawIcon(item.icon, 16)}</span>}
      <span className={`grow ${styles.label}`}>{item.label}</span>
      {item.checked && <Check size={14} />}
      {item.hint && <span className={`caption ${styles.hint}`}>{item.hint}</span>}
    </button>
  )
}

function Segments({
  item,
  onPick,
}: {
  readonly item: MenuSegments
  readonly onPick: (value: MenuSegments['options'][number]['value']) => void
}) {
  return (
    <div role="group" aria-label={item.label} className={styles.segments}>
      <span className={`caption ${styles.segmentsLabel}`} aria-hidden="true">
        {item.label}
      </span>
      <div className={styles.options}>
        {item.options.map((option) => (
          <button
            key={String(option.value)}
            type="button"
            role="menuitemradio"
            aria-checked={option.value === item.value}
            tabIndex={-1}
            data-search={`${item.label} ${option.label}`}
            className={`row ${styles.option}`}
            onClick={() => onPick(option.value)}
          >
            {option.color && <span className={styles.dot} style={{ background: option.color }} />}
            {option.label}
          </button>
        ))}
      </div>
    </div>
  )
}
