import { diaryService } from '@/diary/diaryService.ts'
import { entryTemplates } from '@/diary/diaryWords.ts'
import { escapeHtml } from '@/notes/noteText.ts'
import { closeDay } from '@/wellness/evening/dayClosing.ts'
import { carryOverTasks } from '../../dayCycle.ts'

export type ClosedDay = {
  readonly day: string
  /** The open tasks of its list: those that move to the next day, and those that go back to the list. */
  readonly keep: readonly string[]
  readonly drop: readonly string[]
  readonly wentWell: string
}

/** The evening review with its first answer. */
export const eveningEntry = (wentWell: string): string =>
  entryTemplates.evening.replace('<p></p>', () => `<p>${escapeHtml(wentWell)}</p>`)

/** Fails before the day counts as closed, so that what was typed can be tried again. */
export async function closeTheDay({ day, keep, drop, wentWell }: ClosedDay): Promise<void> {
  await carryOverTasks(keep, drop, day)
  const line = wentWell.trim()
  if (line) {
    const isKept = await diaryService.addIfOpen({
      entry_date: day,
      entry_type: 'evening',
      content: eveningEntry(line),
    })
    if (!isKept) throw new Error('The diary has been locked in the meantime.')
  }
  closeDay(day)
}
