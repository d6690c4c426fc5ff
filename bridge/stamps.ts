/** Change stamps are ISO-8601 UTC text with milliseconds, so they compare as text. */

const time = (stamp: string): number => Date.parse(stamp) || 0

export const isLater = (stamp: string, other: string): boolean => time(stamp) > time(other)

/** Now, or just after the given stamp: a PC whose clock lags still has to beat what it has already seen. */
export const stampAfter = (seen: string, now: string = new Date().toISOString()): string =>
  isLater(now, seen) ? now : justAfter(seen)

export const justAfter = (...stamps: readonly string[]): string =>
  new Date(Math.max(...stamps.map(time)) + 1).toISOString()

/** The stamp of a value that only stands there because nothing else did: every change is later. */
export const beforeAnyChange = '1970-01-01T00:00:00.000Z'
