import type { Row, StoreTrouble } from './appBridge.ts'

/** What the main window's page finds in its document, so that it can draw its first screen without asking. */
export type PageStart = {
  /** Null while all is well with the data. */
  readonly trouble: StoreTrouble | null
  /** Nobody was greeted on this PC yet: the welcome may be about to come. */
  readonly isFirstStart: boolean
  /** Null when it could not be read. */
  readonly day: DayRows | null
  /** What a restore has left for page storage, where the page was killed before it had taken it. */
  readonly restored: Readonly<Record<string, string>> | null
}

/** The few rows that tell of one day. They are no answer to how many there are, nor to what is not among them. */
export type DayRows = {
  /** The day's key. */
  readonly today: string
  /** Picked for, planned on or due around the day, and one more where others are open. Newest first. */
  readonly tasks: readonly Row[]
  /** Newest first. */
  readonly completions: readonly Row[]
  /** Around the day, and all that repeat. Earliest first. */
  readonly events: readonly Row[]
}

/** The id of the element that holds it, as JSON. */
export const pageStartId = 'page-start'
