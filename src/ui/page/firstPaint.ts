/** A hidden window paints nothing and must not wait for it. */
const longestWaitMs = 1500

let painted: Promise<void> | undefined

/** Settles once the page shows something for the first time: what is not needed for that can be fetched from then on. */
export function firstPaint(): Promise<void> {
  painted ??= new Promise((resolve) => {
    setTimeout(resolve, longestWaitMs)
    if (typeof PerformanceObserver === 'undefined') return
    new PerformanceObserver((list) => {
      if (list.getEntriesByName('first-contentful-paint').length > 0) resolve()
    }).observe({ type: 'paint', buffered: true })
  })
  return painted
}
