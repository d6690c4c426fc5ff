/** Change stamps are ISO-8601 UTC text with milliseconds, so they compare as text. */

const time = (stamp: string): number => Date.parse(stamp) || 0

export const isLater = (stamp: string, other: string): boolean => time(stamp) > time(other)

/** Now, or just after the given stamp: a PC whose clock lags still has to beat what it has already seen. */
export const stampAfter = (seen: string, now: string = new Date().toISOString()): string =>
  isLater(now, seen) ? now : new Date(time(seen) + 1).toISOString()
