import { format } from 'date-fns'
import { countLabel } from '@/dates/dates.ts'
import { buildPdfDocument, escapeHtml, loadPdfFonts, sanitizeBody } from '@/notes/pdf/pdfDocument.ts'
import { dayOfEntry, oldestFirst, type DiaryEntryView, type StickerPlacement } from '../diaryEntry.ts'
import type { Sticker } from '../diaryService.ts'
import { moodFor } from '../diaryWords.ts'
import { moodStickers, renderSticker } from '../stickers/stickerGroups.ts'
import { coverArt, journalCss } from './journalLook.ts'

/** From the lowest mood to the highest. */
const moodPictures = ['overwhelmed', 'sad', 'calm', 'happy', 'excited']

function moodSticker(score: number): string {
  const id = moodPictures[Math.round(score) - 1]
  return moodStickers.some((sticker) => sticker.id === id) ? renderSticker(id!) : ''
}

const within = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value))

function pictureOf({ kind, value }: StickerPlacement, size: number, photos: readonly Sticker[]): string {
  if (kind === 'art') return renderSticker(value)
  if (kind === 'emoji')
    return `<span class="em" style="font-size:${Math.round(size * 0.78)}px">${escapeHtml(value)}</span>`
  const src = photos.find(({ id }) => id === value)?.src ?? ''
  return src.startsWith('data:image/') ? `<img src="${escapeHtml(src)}" alt="">` : ''
}

/** The position is that of the centre. Numbers are checked: a placement may come from another version or a backup. */
export function stickerHtml(placement: StickerPlacement, photos: readonly Sticker[]): string {
  const size = within(24, Number(placement.size) || 80, 320)
  const picture = pictureOf(placement, size, photos)
  if (!picture) return ''
  const x = within(0, Number(placement.x) || 0, 100)
  const y = Math.max(0, Number(placement.y) || 0)
  const turn = Number(placement.rot) || 0
  return `<div class="stk ${placement.kind === 'photo' ? 'ph' : ''}" style="left:${x}%;top:${y}px;width:${size}px;height:${size}px;transform:translate(-50%,-50%) rotate(${turn}deg)">${picture}</div>`
}

const line = (name: string, text: string): string => text && `<div class="${name}">${escapeHtml(text)}</div>`

function entrySection(entry: DiaryEntryView, photos: readonly Sticker[]): string {
  const mood = moodFor(entry.mood_score)
  const meta = [entry.emotions.join(', '), entry.tags.map((tag) => `#${tag}`).join(' ')]
  const head = [
    line('dh-date', format(dayOfEntry(entry), 'EEEE, d MMMM yyyy')),
    mood ? `<div class="dh-mood" title="${mood.label}">${moodSticker(mood.score)}</div>` : '',
    line('dh-title', entry.title),
    line('dh-prompt', entry.prompt),
    line('dh-meta', meta.filter(Boolean).join('\u00a0\u00a0 · \u00a0\u00a0')),
  ]
  const stickers = entry.stickers.map((placement) => stickerHtml(placement, photos))
  return `<section data-page="entry"><div class="fl-head dh">${head.join('')}</div><div class="fl-body">${sanitizeBody(entry.content)}</div><div class="fl-float">${stickers.join('')}</div></section>`
}

function cover(entries: readonly DiaryEntryView[], name: string): string {
  const days = [
    ...new Set([entries[0], entries.at(-1)].flatMap((entry) => (entry ? [dayOfEntry(entry).getTime()] : []))),
  ]
  const range = days.map((day) => format(day, 'd MMM yyyy')).join(' to ')
  const count = entries.length > 0 ? ` &nbsp;·&nbsp; ${countLabel(entries.length, 'entry', 'entries')}` : ''
  return `<section data-page="cover" data-nopno="1"><div class="fl-head cv"><h1>My diary</h1>${name && `<p class="by">by ${escapeHtml(name)}</p>`}<p class="rng">${range}${count}</p><div class="art">${coverArt}</div></div></section>`
}

/**
 * Each photo stands once in the document, in its styles, however often it is used. In its place the stickers get an empty
 * picture that names it.
 */
function sharePhotos(photos: readonly Sticker[], entries: readonly DiaryEntryView[]) {
  const used = new Set(entries.flatMap(({ stickers }) => stickers.map(({ value }) => value)))
  const shown = photos.filter(({ id, src }) => used.has(id) && src.startsWith('data:image/'))
  const stand = (index: number) =>
    `data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' class='photo${index}'/%3E`
  return {
    photos: shown.map((photo, index) => ({ ...photo, src: stand(index) })),
    css: shown
      .map(
        ({ src }, index) => `img[src="${stand(index)}"]{content:url("${src.replace(/["\\<\r\n\f]/g, '')}")}`,
      )
      .join(''),
  }
}

type Journal = {
  readonly entries: readonly DiaryEntryView[]
  readonly photos?: readonly Sticker[]
  readonly name?: string
  /** White paper without lines. */
  readonly plain?: boolean
}

export async function buildDiaryPdfHtml({
  entries,
  photos = [],
  name = '',
  plain = false,
}: Journal): Promise<string> {
  const ordered = oldestFirst(entries)
  const shared = sharePhotos(photos, ordered)
  return buildPdfDocument({
    title: 'My diary',
    css: journalCss + shared.css,
    fontCss: await loadPdfFonts(),
    grid: 30,
    bodyClass: plain ? 'plain' : '',
    rules: plain ? '' : '#d5dfe8',
    sections: cover(ordered, name) + ordered.map((entry) => entrySection(entry, shared.photos)).join(''),
  })
}
