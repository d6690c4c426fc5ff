const restMs = 600

export type RestingPlace = {
  readonly report: (progress: number) => void
  /** Saves at once what still waits. */
  readonly flush: () => void
}

/** Hears every scroll, and saves the place only where the reader has come to rest. */
export function createRestingPlace(save: (progress: number) => void): RestingPlace {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: number | null = null
  const flush = () => {
    clearTimeout(timer)
    if (waiting !== null) save(waiting)
    waiting = null
  }
  return {
    report(progress) {
      waiting = progress
      clearTimeout(timer)
      timer = setTimeout(flush, restMs)
    },
    flush,
  }
}
