import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { onPaint } from '@/ui/page/onPaint.ts'
import { isCurrentItem, type NavGroup } from '../navigation.ts'
import styles from './Sidebar.module.css'

type SidebarHighlightProps = { readonly pathname: string; readonly groups: readonly NavGroup[] }

/** The ground of the current row. It glides from row to row and is gone on the pages of the footer. */
export function SidebarHighlight({ pathname, groups }: SidebarHighlightProps) {
  const box = useRef<HTMLSpanElement>(null)
  const [tops, setTops] = useState<ReadonlyMap<string, number>>(new Map())
  const [moves, setMoves] = useState(false)

  // Measured once and not at each change of screen, where it would force the new screen's layout ahead of its time.
  useLayoutEffect(() => {
    const list = box.current?.parentElement
    if (!list) return undefined
    const measure = () => {
      const links = list.querySelectorAll<HTMLElement>('[data-nav]')
      setTops(new Map([...links].map((link) => [link.dataset.nav ?? '', link.offsetTop])))
    }
    measure()
    // The rows stand closer together in a low window.
    const observer = new ResizeObserver(measure)
    observer.observe(list)
    return () => observer.disconnect()
  }, [groups])

  useEffect(() => {
    const frame = requestAnimationFrame(() => setMoves(true))
    return () => cancelAnimationFrame(frame)
  }, [])

  const current = groups.flatMap((group) => group.items).find((item) => isCurrentItem(item, pathname))
  const top = current && tops.get(current.id)
  // In a low window the list scrolls, and a key may have opened the page.
  useEffect(
    () =>
      onPaint(() =>
        box.current?.parentElement?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' }),
      ),
    [top],
  )
  return (
    <span
      ref={box}
      className={styles.highlight}
      data-moves={moves || undefined}
      hidden={top === undefined}
      style={{ transform: `translateY(${top ?? 0}px)` }}
    />
  )
}
