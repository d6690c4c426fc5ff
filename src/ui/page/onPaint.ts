/** Calls `work` once the browser has painted what the page holds now. Answers how to call that off. */
export function onPaint(work: () => void): () => void {
  let timer = 0
  const frame = requestAnimationFrame(() => {
    // The frame itself is painted only after its callbacks.
    timer = window.setTimeout(work)
  })
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}
