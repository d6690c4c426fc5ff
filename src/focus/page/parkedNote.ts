import { oneLine } from '@/dates/dates.ts'
import { plainTextToHtml } from '@/notes/noteText.ts'
import type { ParkedThought } from '@/timer/timerTypes.ts'

const item = ({ text }: ParkedThought): string => {
  const line = plainTextToHtml(oneLine(text)).replace(/<\/?p>/g, '')
  return `<li data-type="taskItem" data-checked="false"><p>${line}</p></li>`
}

/** The thoughts as an unticked checklist of the notes editor. */
export const parkedNoteContent = (parked: readonly ParkedThought[]): string =>
  `<ul data-type="taskList">${parked.map(item).join('')}</ul>`
