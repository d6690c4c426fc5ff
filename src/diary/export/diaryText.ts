import { format } from 'date-fns'
import { countLabel } from '@/dates/dates.ts'
import { harmlessBody } from '@/notes/harmlessBody.ts'
import { escapeHtml } from '@/notes/noteText.ts'
import { dayOfEntry, oldestFirst, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTypes, moodFor } from '../diaryWords.ts'
import { htmlToMarkdown } from './markdown.ts'

type Entries = readonly DiaryEntryView[]

function exportMeta(entry: DiaryEntryView) {
  const mood = moodFor(entry.mood_score)
  return {
    date: format(dayOfEntry(entry), 'EEEE, d MMMM yyyy'),
    mood: mood ? `${mood.emoji} ${mood.label}` : '',
    type: entryTypes.find(({ id }) => id === entry.entry_type)?.label ?? '',
    tags: entry.tags.map((tag) => `#${tag}`).join(' '),
  }
}

const today = () => format(new Date(), 'd MMMM yyyy')

export function buildDiaryMarkdown(entries: Entries): string {
  const blocks = oldestFirst(entries).flatMap((entry) => {
    const { date, mood, type, tags } = exportMeta(entry)
    const meta = [
      type,
      entry.emotions.length > 0 && `Feelings: ${entry.emotions.join(', ')}`,
      tags && `Tags: ${tags}`,
    ].filter(Boolean)
    return [
      `\n---\n\n## ${date}${mood && ` · ${mood}`}`,
      meta.length > 0 && `*${meta.join(' · ')}*`,
      entry.title && `### ${entry.title}`,
      entry.prompt && `> ${entry.prompt}`,
      htmlToMarkdown(entry.content),
    ].filter(Boolean)
  })
  const count = countLabel(entries.length, 'entry', 'entries')
  return `${['# My diary', `Exported from Pellmora on ${today()}. ${count}.`, ...blocks].join('\n\n')}\n`
}

const pageCss = `
body{margin:0;padding:40px 20px;background:#f7f1e6;color:#2f2a25;font:17px/1.65 Georgia,"Times New Roman",serif}
main{max-width:720px;margin:0 auto}
h1{margin:0;font-size:2.2em}
.sub,.meta{color:#7d7266;font:14px/1.5 system-ui,sans-serif}
article{margin:28px 0;padding:26px 30px;border-radius:16px;background:#fffdf8;box-shadow:0 2px 14px rgb(90 60 30/.09)}
header{display:flex;align-items:center;justify-content:space-between;gap:12px}
header h2{margin:0;font-size:1.15em}
.mood{padding:3px 12px;border-radius:99px;color:#1d1a17;font:14px/1.5 system-ui,sans-serif;white-space:nowrap}
blockquote{margin:1em 0;padding-inline-start:16px;border-inline-start:3px solid #e0cfb4;color:#6c6155}
img{max-width:100%;height:auto}
h3,p,li,td,pre,blockquote{unicode-bidi:plaintext}
.body{overflow-wrap:anywhere}
.body :is(p,h1,h2,h3){white-space:pre-wrap}
p:empty{height:1lh}
ul[data-type=taskList]{padding:0;list-style:none}
ul[data-type=taskList] li{display:flex;gap:8px}
ul[data-type=taskList] p{margin:0}
`

export function buildDiaryHtml(entries: Entries): string {
  const articles = oldestFirst(entries).map((entry) => {
    const { date, mood, type, tags } = exportMeta(entry)
    const color = moodFor(entry.mood_score)?.color
    const meta = [type, entry.emotions.join(', '), tags].filter(Boolean).join(' · ')
    return [
      `<article><header><h2>${date}</h2>${mood && `<span class="mood" style="background:${color}">${mood}</span>`}</header>`,
      `<p class="meta">${escapeHtml(meta)}</p>`,
      entry.title && `<h3>${escapeHtml(entry.title)}</h3>`,
      entry.prompt && `<blockquote class="prompt">${escapeHtml(entry.prompt)}</blockquote>`,
      `<div class="body" dir="auto">${harmlessBody(entry.content).innerHTML}</div></article>`,
    ].join('')
  })
  const policy =
    "default-src 'none'; img-src data:; style-src 'unsafe-inline'; script-src 'none'; form-action 'none'"
  return `<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${policy}"><meta name="viewport" content="width=device-width, initial-scale=1"><title>My diary</title><style>${pageCss}</style></head>
<body><main><h1>My diary</h1><p class="sub">Exported from Pellmora on ${today()} · ${countLabel(entries.length, 'entry', 'entries')}</p>
${articles.join('\n')}
</main></body></html>
`
}
