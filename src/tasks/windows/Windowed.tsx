import {
  createContext,
  useContext,
  useEffect,
  useRef,
  useState,
  type HTMLAttributes,
  type ReactNode,
} from 'react'

type Watch = (element: Element, onChange: (isNear: boolean) => void) => () => void

const ScrollContext = createContext<Watch | null>(null)

/** How far outside the visible part rows are already drawn, in pixels. */
const margin = '600px 0px'

/** A scrolling area whose long lists draw only the rows near the visible part. */
export function ScrollArea({ children, ...rest }: HTMLAttributes<HTMLDivElement>) {
  const area = useRef<HTMLDivElement>(null)
  const observer = useRef<IntersectionObserver | null>(null)
  const [watch] = useState<Watch>(() => {
    const callbacks = new Map<Element, (isNear: boolean) => void>()
    return (element: Element, onChange: (isNear: boolean) => void) => {
      observer.current ??= new IntersectionObserver(
        (entries) => {
          for (const entry of entries) callbacks.get(entry.target)?.(entry.isIntersecting)
        },
        { root: area.current, rootMargin: margin },
      )
      callbacks.set(element, onChange)
      observer.current.observe(element)
      return () => {
        callbacks.delete(element)
        observer.current?.unobserve(element)
      }
    }
  })
  useEffect(
    () => () => {
      observer.current?.disconnect()
      observer.current = null
    },
    [],
  )
  return (
    <div {...rest} ref={area}>
      <ScrollContext value={watch}>{children}</ScrollContext>
    </div>
  )
}

type ChunkProps = {
  readonly estimate: number
  readonly isFirst: boolean
  readonly isKept: boolean
  readonly className: string | undefined
  readonly role: string | undefined
  readonly draw: () => ReactNode
}

function Chunk({ estimate, isFirst, isKept, className, role, draw }: ChunkProps) {
  const element = useRef<HTMLDivElement>(null)
  const watch = useContext(ScrollContext)
  const [{ isNear, height }, setPlace] = useState({ isNear: isFirst, height: estimate })

  useEffect(() => {
    const box = element.current
    if (!watch || !box) return
    // Its height is taken while the rows are still there, so that the list does not jump when they leave.
    return watch(box, (near) => setPlace({ isNear: near, height: box.offsetHeight }))
  }, [watch])

  return (
    <div ref={element} className={className} role={role}>
      {isNear || isKept ? draw() : <div style={{ height }} />}
    </div>
  )
}

export type WindowedProps<T> = {
  readonly items: readonly T[]
  readonly draw: (item: T) => ReactNode
  /** The usual height of one item with its gap, for those that were never drawn. */
  readonly itemHeight: number
  readonly chunkSize?: number
  readonly columns?: number
  /** Stays in the page wherever the list is scrolled, because it is being dragged. */
  readonly kept?: T | undefined
  readonly className?: string | undefined
  readonly role?: string | undefined
}

/** Draws a long list in pieces. Stands in a `ScrollArea`. */
export function Windowed<T>({
  items,
  draw,
  itemHeight,
  chunkSize = 20,
  columns = 1,
  kept,
  className,
  role,
}: WindowedProps<T>) {
  const size = chunkSize * columns
  return Array.from({ length: Math.ceil(items.length / size) }, (_, index) => {
    const part = items.slice(index * size, (index + 1) * size)
    return (
      <Chunk
        // Pieces are places in the list; the rows inside have keys of their own.
        key={index}
        estimate={Math.ceil(part.length / columns) * itemHeight}
        isFirst={index === 0}
        isKept={kept !== undefined && part.includes(kept)}
        className={className}
        role={role}
        draw={() => part.map(draw)}
      />
    )
  })
}
