function isSame(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (a instanceof Date && b instanceof Date) return a.getTime() === b.getTime()
  return (
    Array.isArray(a) &&
    a[0] instanceof Date &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((date, index) => isSame(date, b[index]))
  )
}

/**
 * Gives its last answer again as long as the same goes in: the same rows, equal dates. A screen forgets what it worked out
 * when it closes; this is still there at the next visit.
 */
export function rememberLast<Sources extends object, Answer>(
  work: (sources: Sources) => Answer,
): (sources: Sources) => Answer {
  let last: { readonly sources: Sources; readonly answer: Answer } | undefined
  return (sources) => {
    const names = Object.keys({ ...last?.sources, ...sources }) as (keyof Sources)[]
    if (!last || !names.every((name) => isSame(sources[name], last!.sources[name])))
      last = { sources, answer: work(sources) }
    return last.answer
  }
}
