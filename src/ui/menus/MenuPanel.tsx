import {
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  type KeyboardEvent,
  type MouseEvent,
  type RefObject,
  type SyntheticEvent,
} from 'react'
import { createPortal } from 'react-dom'
import { tryFocus } from '../dialogs/focusable.ts'
import { drawIcon } from '../icons/iconSlot.tsx'
import { Check } from '../icons/icons.tsx'
import { findByTyping, type MenuAction, type MenuSegments, type ShownMenuItem } from './menuItems.ts'
import styles from './MenuPanel.module.css'
import { placeMenu, windowRoom, type Anchor, type MenuPlace } from './placement.ts'
import { useEscape } from '../dialogs/useEscape.ts'
import { useLatest } from '../page/useLatest.ts'

const offScreen: MenuPlace = { left: -9999, top: -9999, origin: 'top left' }
/** Opening can scroll by itself, when focus moves into view. */
const scrollGrace = 300
const typingPause = 600

const stopHere = (event: SyntheticEvent) => event.stopPropagation()

type MenuPanelProps = {
  readonly items: readonly ShownMenuItem[]
  readonly name: string
  readonly caption?: string | undefined
  readonly align: 'left' | 'right'
  readonly findAnchor: () => Anchor
  readonly trigger: RefObject<HTMLElement | null> | null
  readonly focusFirst: boolean
  readonly onClose: () => void
}

export function MenuPanel({
  items,
  name,
  caption,
  align,
  findAnchor,
  trigger,
  focusFirst,
  onClose,
}: MenuPanelProps) {
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState(offScreen)
  const focusedBefore = useRef<Element | null>(null)
  const typing = useRef<{ text: string; timer?: number }>({ text: '' })

  const enabledItems = () => [
    ...(box.current?.querySelectorAll<HTMLElement>('[role^="menuitem"]:not([aria-disabled="true"])') ?? []),
  ]

  const close = (giveFocusBack: boolean) => {
    if (giveFocusBack) tryFocus((trigger ? trigger.current : focusedBefore.current) as HTMLElement | null)
    onClose()
  }
  const latestClose = useLatest(close)

  useEscape(true, () => close(true))

  useLayoutEffect(() => {
    const menu = box.current
    if (!menu) return
    const size = { width: menu.offsetWidth, height: menu.offsetHeight }
    setPlace(placeMenu(findAnchor(), size, windowRoom(), align))
  }, [findAnchor, align, items.length])

  useEffect(() => {
    focusedBefore.current = document.activeElement
    const frame = requestAnimationFrame(() => {
      const first = focusFirst ? enabledItems()[0] : undefined
      ;(first ?? box.current)?.focus({ preventScroll: true })
    })
    const typed = typing.current
    return () => {
      cancelAnimationFrame(frame)
      window.clearTimeout(typed.timer)
    }
  }, [focusFirst])

  useEffect(() => {
    const openedAt = Date.now()
    const isInside = (target: EventTarget | null) =>
      target instanceof Node && Boolean(box.current?.contains(target) || trigger?.current?.contains(target))
    const onPress = (event: Event) => {
      if (!isInside(event.target)) latestClose.current(false)
    }
    const onScroll = (event: Event) => {
      const inMenu = event.target instanceof Node && box.current?.contains(event.target)
      if (!inMenu && Date.now() - openedAt > scrollGrace) latestClose.current(false)
    }
    const onLeave = () => latestClose.current(false)
    document.addEventListener('mousedown', onPress, true)
    document.addEventListener('contextmenu', onPress, true)
    window.addEventListener('scroll', onScroll, true)
    window.addEventListener('resize', onLeave)
    window.addEventListener('blur', onLeave)
    return () => {
      document.removeEventListener('mousedown', onPress, true)
      document.removeEventListener('contextmenu', onPress, true)
      window.removeEventListener('scroll', onScroll, true)
      window.removeEventListener('resize', onLeave)
      window.removeEventListener('blur', onLeave)
    }
  }, [trigger, latestClose])

  const typeAhead = (key: string, targets: readonly HTMLElement[], current: number) => {
    window.clearTimeout(typing.current.timer)
    typing.current.text += key.toLowerCase()
    typing.current.timer = window.setTimeout(() => (typing.current.text = ''), typingPause)
    const labels = targets.map((target) => target.dataset.search ?? '')
    targets[findByTyping(labels, current, typing.current.text)]?.focus()
  }

  const onKeyDown = (event: KeyboardEvent) => {
    event.stopPropagation()
    if (event.key === 'Tab') {
      close(false)
      return
    }
    const targets = enabledItems()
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

  const choose = (action: MenuAction) => {
    if (action.disabled) return
    // Focus is back on the trigger before a dialog that the action opens remembers where it was.
    close(true)
    const run = action.onSelect ?? action.onClick
    run?.()
  }

  return createPortal(
    <div
      ref={box}
      role="menu"
      aria-label={name}
      tabIndex={-1}
      className={styles.menu}
      style={{ left: place.left, top: place.top, transformOrigin: place.origin }}
      onKeyDown={onKeyDown}
      onClick={stopHere}
      onDoubleClick={stopHere}
      onMouseDown={stopHere}
      onPointerDown={stopHere}
      onContextMenu={(event: MouseEvent) => {
        event.preventDefault()
        event.stopPropagation()
      }}
    >
      {caption && (
        <div className={styles.caption} role="presentation">
          {caption}
        </div>
      )}
      {items.map((item, index) => {
        if (item === 'divider') return <div key={index} role="separator" className={styles.divider} />
        if (item.type === 'segmented')
          return (
            <Segments
              key={index}
              item={item}
              onPick={(value) => {
                close(true)
                if (value !== item.value) item.onChange(value)
              }}
            />
          )
        return <ActionRow key={index} item={item} onChoose={() => choose(item)} />
      })}
    </div>,
    document.body,
  )
}

function ActionRow({ item, onChoose }: { readonly item: MenuAction; readonly onChoose: () => void }) {
  const isCheck = item.checked !== undefined
  return (
    <button
      type="button"
      role={isCheck ? 'menuitemcheckbox' : 'menuitem'}
      aria-checked={isCheck ? item.checked : undefined}
      aria-disabled={item.disabled || undefined}
      tabIndex={-1}
      data-search={item.label}
      className={styles.item}
      data-danger={item.danger || undefined}
      onClick={onChoose}
    >
      <span className={styles.icon}>{drawIcon(item.icon, 16)}</span>
      <span className={styles.label}>{item.label}</span>
      {item.checked && <Check size={14} />}
      {item.hint && <span className={styles.hint}>{item.hint}</span>}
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
      <span className={styles.segmentsLabel} aria-hidden="true">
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
            className={styles.option}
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
