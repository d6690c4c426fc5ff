import { countWords } from '../../src/diary/diaryEntry.ts'
import type { SampleRow, SampleRows } from './fillStore.ts'

type At = (days: number, time: string) => string
type Line = {
  readonly day: number
  readonly type?: string
  readonly mood?: number
  readonly title?: string
  readonly content: string
  readonly prompt?: string
  readonly emotions?: readonly string[]
  readonly tags?: readonly string[]
  readonly stickers?: readonly object[]
}

const sticker = (value: string, x: number, y: number, rot: number, size = 96) => ({
  id: value,
  kind: 'art',
  value,
  x,
  y,
  size,
  rot,
})

const evening = (well: string, learned: string, tomorrow: string) =>
  `<h3>What went well</h3><p>${well}</p><h3>What I learned</h3><p>${learned}</p><h3>One thing for tomorrow</h3><p>${tomorrow}</p>`

const lines: readonly Line[] = [
  {
    day: -1,
    mood: 5,
    title: 'The first warm evening',
    content:
      '<p>We left the studio door open until nine. Ines had brought <strong>rhubarb cake</strong>, and for once nobody looked at the clock. The new ink dries slower than the old one, and I think I like that: there is time to change your mind.</p><p>On the way home the whole harbour smelled of tar and rain. I want to remember how <em>light</em> it still was.</p><ul><li><p>Ask Jonas for the song he played</p></li><li><p>Bring a second lamp</p></li></ul>',
    emotions: ['grateful', 'calm', 'inspired'],
    tags: ['friends', 'work', 'nature'],
    stickers: [sticker('sun', 88, 120, 8), sticker('cake', 80, 232, -7, 84)],
  },
  {
    day: -2,
    type: 'evening',
    mood: 4,
    content: evening(
      'The offer went out before noon.',
      'A call beats five letters.',
      'Only the covers, nothing else.',
    ),
    emotions: ['relieved'],
    tags: ['work'],
  },
  {
    day: -3,
    type: 'prompt',
    mood: 4,
    prompt: 'What made you laugh last, and who was there?',
    content: '<p>Jonas, trying to fold the big map on the ferry. The wind won.</p>',
    emotions: ['playful'],
    tags: ['friends'],
  },
  {
    day: -4,
    type: 'checkin',
    mood: 2,
    content: '<p>Slept badly. Rain all day.</p>',
    emotions: ['tired'],
    tags: ['sleep', 'weather'],
  },
  {
    day: -6,
    type: 'gratitude',
    mood: 5,
    content:
      '<h3>Three good things</h3><p><strong>1.</strong>&nbsp;Coffee on the steps.</p><p><em>Why it happened:</em>&nbsp;I got up ten minutes earlier.</p><p><strong>2.</strong>&nbsp;A letter from Mum.</p><p><em>Why it happened:</em>&nbsp;I had written first.</p><p><strong>3.</strong>&nbsp;The étude, without a mistake.</p><p><em>Why it happened:</em>&nbsp;Slowly, every day.</p>',
    emotions: ['grateful', 'loved'],
    tags: ['family', 'rest'],
  },
]

const small = [
  ['A walk along the quay before work.', 4, 'exercise', 'calm'],
  ['Too many letters, too little paper.', 2, 'work', 'stressed'],
  ['Soup with Ines. We planned the summer.', 5, 'friends', 'hopeful'],
  ['Nothing special, and that was fine.', 3, 'rest', 'content'],
  ['Swam a kilometre without counting.', 4, 'exercise', 'proud'],
] as const

/** A page every few evenings since last spring, with some days that had no words. */
export function sampleDiary(at: At): SampleRows {
  const earlier: readonly Line[] = [
    8, 9, 11, 12, 13, 15, 17, 18, 20, 22, 23, 25, 28, 31, 34, 37, 41, 46, 52, 365,
  ].map((back, index) => {
    const [text, mood, tag, feeling] = small[index % small.length]!
    return { day: -back, mood, content: `<p>${text}</p>`, emotions: [feeling], tags: [tag] }
  })
  const rows = [...lines, ...earlier].map(
    ({ day, type = 'free', mood = null, title = '', prompt = '', content, ...lists }): SampleRow => ({
      id: `diary-${-day}`,
      entry_date: at(day, '12:00').slice(0, 10),
      entry_type: type,
      mood_score: mood,
      word_count: countWords(content),
      encrypted: 0,
      title,
      content,
      prompt,
      emotions: JSON.stringify(lists.emotions ?? []),
      tags: JSON.stringify(lists.tags ?? []),
      stickers: JSON.stringify(lists.stickers ?? []),
      created_at: at(day, '21:10'),
      updated_at: at(day, '21:30'),
    }),
  )
  return { diary_entries: rows }
}

/** Seven years of evenings. */
export function manyDiaryEntries(at: At, count: number): readonly SampleRow[] {
  const [page] = sampleDiary(at).diary_entries!
  return Array.from({ length: count }, (_, index) => ({
    ...page!,
    id: `many-${index}`,
    entry_date: at(-index - 1, '12:00').slice(0, 10),
    title: `Evening ${index}`,
    mood_score: (index * 7) % 5 || null,
    content: String(page!.content).repeat(4),
    created_at: at(-index - 1, '21:10'),
  }))
}
