import { diaryService } from '@/diary/diaryService.ts'

/** Writes a good thing into today's Diary. False when the Diary is locked: the line then stays unwritten. */
export function keepGratitude(line: string): Promise<boolean> {
  const text = line.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  return diaryService.addIfOpen({
    entry_type: 'gratitude',
    title: 'One good thing',
    content: `<p>${text}</p>`,
  })
}
