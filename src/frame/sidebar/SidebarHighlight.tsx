import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { NavGroup } from '../navigation.ts'
import styles from './Sidebar.module.css'

type SidebarHighlightProps = { readonly pathname: string; readonly groups: readonly NavGroup[] }

/** The ground of the current row. It glides from row to row and is gone on the pages of the footer. */
export function SidebarHighlight({ pathname, groups }: SidebarHighlightProps) {
  const box = useRef<HTMLSpanElement>(null)
  const [top, setTop] = useState<number | null>(null)
  const [moves, setMoves] = useState(false)

  useLayoutEffect(() => {
    const list = box.current?.parentElement
    if (!list) return undefined
    const measure = () => {
      const link = list.querySelector<HTMLElement>('[aria-current="page"]')
      setTop(link ? link.offsetTop : null)
    }
    measure()
    // The rows stand closer together in a low window.
    const observer = new ResizeObserver(measure)
    observer.observe(list)
    return () => observer.disconnect()
  }, [pathname, groups])

  useEffect(() => {
    const frame = requestAnimationFrame(() => setMoves(true))
    return () => cancelAnimationFrame(frame)
  }, [])

  return (
    <span
      ref={box}
      className={styles.highlight}
      data-moves={moves || undefined}
      hidden={top === null}
      style={{ transform: `translateY(${top ?? 0}px)` }}
    />
  )
}
