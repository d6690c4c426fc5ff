import { pageStartId, type DayRows, type PageStart } from '@bridge/pageStart.ts'
import type { StoreTrouble } from '@bridge/appBridge.ts'
import { getStoreTrouble } from './shell.ts'

function readPageStart(): PageStart | null {
  const text = typeof document === 'undefined' ? null : document.getElementById(pageStartId)?.textContent
  return text ? (JSON.parse(text) as PageStart) : null
}

/** Null in a page that no main process has sent, and in the small windows. */
const given = readPageStart()

export const storeTroubleAtStart = async (): Promise<StoreTrouble | null> =>
  given ? given.trouble : getStoreTrouble()

export const isFirstStart = (): boolean => given?.isFirstStart === true

/** The rows of `today` as they were when the page was sent. Only for what is drawn until a store has read them all. */
export const dayRowsAtStart = (today: string): DayRows | null =>
  given?.day?.today === today ? given.day : null

/** Values of a restored backup that page storage has not been given yet. */
export const restoredValuesAtStart = (): PageStart['restored'] => given?.restored ?? null
