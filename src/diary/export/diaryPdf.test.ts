// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { buildDiaryPdfHtml } from './diaryPdf.ts'

vi.mock('@/notes/pdf/pdfFonts.ts', () => ({ pdfFontCss: '' }))

test('a photo stands once in the document, however many days wear it, and cannot leave its place', async () => {
  const day = (id: string) =>
    ({
      id,
      entry_date: '2026-03-01',
      title: '',
      content: '',
      emotions: [],
      tags: [],
      stickers: [{ id: 's', kind: 'photo', value: 'cat', x: 50, y: 90, size: 80, rot: 0 }],
    }) as unknown as DiaryEntryView
  const photo = (id: string, src: string) => ({ id, name: '', kind: 'photo', src, created_at: '' })
  const html = await buildDiaryPdfHtml({
    entries: ['a', 'b', 'c'].map(day),
    photos: [
      photo('cat', 'data:image/png;base64,CAT")}</style><b>'),
      photo('unused', 'data:image/png;base64,DOG'),
    ],
  })
  expect(html.match(/base64,CAT/g)).toHaveLength(1)
  expect(html).not.toMatch(/DOG|<\/style><b>/)
  expect(new DOMParser().parseFromString(html, 'text/html').querySelectorAll('.ph img')).toHaveLength(3)
})
