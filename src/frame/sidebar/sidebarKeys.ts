import { useEffect, useEffectEvent, type KeyboardEvent as ReactKeyboardEvent } from 'react'
import { useNavigate } from 'react-router-dom'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import type { NavItem } from '../navigation.ts'

/** Ctrl and a digit open a screen from anywhere, text fields included; only a dialog is not left that way. */
export function useDigitKeys(items: readonly NavItem[]): void {
  const navigate = useNavigate()
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const { key, ctrlKey, altKey, shiftKey, metaKey } = event
    if (!ctrlKey || altKey || shiftKey || metaKey || !/^[1-9]$/.test(key)) return
    if (event.defaultPrevented || dialogLayers.length > 0) return
    const item = items.find(({ shortcut }) => shortcut === Number(key))
    if (!item) return
    event.preventDefault()
    void navigate(item.to)
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}

const linksOf = (sidebar: HTMLElement): HTMLElement[] => [
  ...sidebar.querySelectorAll<HTMLElement>('[data-nav]'),
]

/** The drawer takes the focus and gives it back. */
export function useDrawerFocus(drawerOpen: boolean, sidebar: { readonly current: HTMLElement | null }): void {
  useEffect(() => {
    if (!drawerOpen) return undefined
    const before = document.activeElement
    const timer = setTimeout(() => {
      const links = sidebar.current ? linksOf(sidebar.current) : []
      const current = links.find((link) => link.getAttribute('aria-current') === 'page')
      ;(current ?? links[0])?.focus()
    }, 30)
    return () => {
      clearTimeout(timer)
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true })
    }
  }, [drawerOpen, sidebar])
}

/** Arrow keys, Home and End walk through the links. */
export function moveFocus(event: ReactKeyboardEvent<HTMLElement>): void {
  const links = linksOf(event.currentTarget)
  const index = links.indexOf(document.activeElement as HTMLElement)
  if (index < 0) return
  const targets: Readonly<Record<string, number>> = {
    ArrowDown: Math.min(index + 1, links.length - 1),
    ArrowUp: Math.max(index - 1, 0),
    Home: 0,
    End: links.length - 1,
  }
  const target = Object.hasOwn(targets, event.key) ? targets[event.key] : undefined
  if (target === undefined) return
  event.preventDefault()
  links[target]?.focus()
}
