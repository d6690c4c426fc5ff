import type { Interval } from '../days/freeSlot.ts'

type LaidOut<T> = T & {
  /** Column from the left, 0 first. */
  readonly col: number
  /** Columns of the item's cluster. */
  readonly cols: number
  readonly cluster: number
}

/**
 * Places overlapping items side by side. Items that touch each other through others form a cluster and share its
 * number of columns. `minMinutes` is the length at which a shorter item is drawn.
 */
export function layoutOverlaps<T extends Interval>(items: readonly T[], minMinutes = 0): LaidOut<T>[] {
  const minMs = minMinutes * 60_000
  const sorted = items
    .map((item) => {
      const start = item.start.getTime()
      return { item, start, end: Math.max(item.end.getTime(), start + minMs) }
    })
    .sort((a, b) => a.start - b.start || b.end - a.end)

  const placed: LaidOut<T>[] = []
  let cluster: { item: T; col: number }[] = []
  let clusterNumber = 0
  let clusterEnd = -Infinity
  let columnEnds: number[] = []

  const closeCluster = () => {
    if (cluster.length === 0) return
    for (const { item, col } of cluster) {
      // V8 takes about fifty times as long to add properties to a spread copy.
      placed.push(Object.assign({}, item, { col, cols: columnEnds.length, cluster: clusterNumber }))
    }
    clusterNumber += 1
    cluster = []
    columnEnds = []
  }

  for (const { item, start, end } of sorted) {
    if (start >= clusterEnd) {
      closeCluster()
      clusterEnd = end
    }
    const free = columnEnds.findIndex((columnEnd) => columnEnd <= start)
    const col = free === -1 ? columnEnds.length : free
    columnEnds[col] = end
    cluster.push({ item, col })
    clusterEnd = Math.max(clusterEnd, end)
  }
  closeCluster()
  return placed
}
