import { format } from 'date-fns'
import { parseDateValue } from '@/dates/dates.ts'
import { buildPdfDocument, escapeHtml, loadPdfFonts, sanitizeBody } from './pdfDocument.ts'

type PrintedNote = {
  readonly title: string
  readonly content: string
  readonly created_at: string
  readonly edited_at: string
}

const css = `
.pg-in{left:20mm;top:20mm;width:170mm;height:250mm;font-size:14px;line-height:1.65}
.pg-no{left:0;right:0;bottom:10mm;text-align:center;color:#8a8378;font-size:10px}
.fl-body>*+*{margin-top:9px}
.fl-body h1{font-size:23px;line-height:1.3}
.fl-body h2{font-size:19px;line-height:1.3}
.fl-body h3{font-size:16px;line-height:1.35}
.fl-body blockquote{padding-inline-start:14px;border-inline-start:3px solid #ddd7ce;color:#5d574f}
.fl-body pre{padding:10px 14px;border-radius:8px;background:#f6f3ee;font-size:12px}
.fl-body img{border-radius:8px}
.fl-body hr{border:0;border-top:1px solid #ddd7ce}
.fl-body mark{background:#fff0b3}
.fl-body td,.fl-body th{padding:4px 10px;border:1px solid #ddd7ce;text-align:start}
.fl-body table{border-collapse:collapse}
.fl-body .nh{padding-bottom:14px}
.fl-body .nh h1{font-size:30px;font-weight:800;line-height:1.2;letter-spacing:-.02em;overflow-wrap:anywhere}
.fl-body .nh .meta{margin-top:6px;color:#7a746c;font-size:11px}
.fl-body .nh .labels{display:flex;flex-wrap:wrap;gap:6px;margin-top:8px}
.fl-body .nh .labels span{padding:2px 9px;border-radius:99px;background:#f0ece6;font-size:11px}
.fl-body .nh hr{margin:14px 0 0;border:0;border-top:1px solid #ddd7ce}
`

const shownTitle = ({ title }: Pick<PrintedNote, 'title'>): string => title.trim() || 'Untitled note'

function dayOf(time: string): string {
  const date = parseDateValue(time)
  return date ? format(date, 'EEE, d MMM yyyy') : ''
}

export const notePdfName = (note: Pick<PrintedNote, 'title'>): string => `${shownTitle(note)}.pdf`

export async function buildNotePdfHtml(note: PrintedNote, labels: readonly string[] = []): Promise<string> {
  const title = shownTitle(note)
  const [created, edited] = [dayOf(note.created_at), dayOf(note.edited_at)]
  const meta = [created && `Created ${created}`, edited && edited !== created && `Edited ${edited}`]
  const pills = labels.map((name) => `<span>${escapeHtml(name)}</span>`).join('')
  return buildPdfDocument({
    title,
    css,
    fontCss: await loadPdfFonts(),
    pno: 'of',
    sections: `<section data-page="note"><div class="fl-head nh"><h1>${escapeHtml(title)}</h1><p class="meta">${meta.filter(Boolean).join(' · ')}</p>${pills && `<div class="labels">${pills}</div>`}<hr></div><div class="fl-body">${sanitizeBody(note.content)}</div></section>`,
  })
}
