import { format } from 'date-fns'
import { countLabel } from '@/dates/dates.ts'
import { harmlessBody } from '@/notes/harmlessBody.ts'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTypes, moodFor } from '../diaryWords.ts'

type Entries = readonly DiaryEntryView[]

/** Quotes stay as they are: these texts never stand in an attribute. */
const escapeHtmlText = (value: string): string =>
  value.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

const decodeEntities = (text: string): string =>
  text
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&amp;', '&')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replaceAll('&quot;', '"')
    .replaceAll('&#39;', "'")

function exportMeta(entry: DiaryEntryView) {
  const mood = moodFor(entry.mood_score)
  return {
    date: format(dayOfEntry(entry), 'EEEE, d MMMM yyyy'),
    mood: mood ? `${mood.emoji} ${mood.label}` : '',
    type: entryTypes.find(({ id }) => id === entry.entry_type)?.label ?? '',
    tags: entry.tags.map((tag) => `#${tag}`).join(' '),
  }
}

const oldestFirst = (entries: Entries): Entries =>
  entries.toSorted((a, b) => (a.entry_date < b.entry_date ? -1 : a.entry_date > b.entry_date ? 1 : 0))

const withoutTags = (html: string): string => html.replace(/<[^>]*>/g, '')
type Rule = readonly [RegExp, (...found: string[]) => string]

/** In this order. Functions, not texts: a "$&" that somebody wrote is no pattern. */
const rules: readonly Rule[] = [
  [
    /<h([1-6])[^>]*>([\s\S]*?)<\/h\1>/gi,
    (_, level, text) => `\n\n${'#'.repeat(Number(level) + 1)} ${text}\n\n`,
  ],
  [/<li[^>]*data-checked="true"[^>]*>([\s\S]*?)<\/li>/gi, (_, text) => `\n- [x] ${text}`],
  [/<li[^>]*data-checked="false"[^>]*>([\s\S]*?)<\/li>/gi, (_, text) => `\n- [ ] ${text}`],
  [
    /<ol[^>]*>([\s\S]*?)<\/ol>/gi,
    (_, list) => {
      let number = 0
      const items = list!.replace(/<li[^>]*>([\s\S]*?)<\/li>/gi, (_item, text: string) => {
        number += 1
        return `\n${number}. ${text}`
      })
      return `\n${items}\n`
    },
  ],
  [/<li[^>]*>([\s\S]*?)<\/li>/gi, (_, text) => `\n- ${text}`],
  [
    /<blockquote[^>]*>([\s\S]*?)<\/blockquote>/gi,
    (_, text) => `\n\n> ${text!.replace(/<\/?p[^>]*>/gi, ' ').trim()}\n\n`,
  ],
  [/<(strong|b)>([\s\S]*?)<\/\1>/gi, (_, _tag, text) => `**${text}**`],
  [/<(em|i)>([\s\S]*?)<\/\1>/gi, (_, _tag, text) => `*${text}*`],
  [/<(s|strike)>([\s\S]*?)<\/\1>/gi, (_, _tag, text) => `~~${text}~~`],
  [/<code>([\s\S]*?)<\/code>/gi, (_, text) => `\`${text}\``],
  [/<a\b[^>]*\bhref="([^"]*)"[^>]*>([\s\S]*?)<\/a>/gi, (_, address, text) => `[${text}](${address})`],
  [/<hr[^>]*>/gi, () => '\n\n---\n\n'],
  [/<\/p>|<br\s*\/?>/gi, () => '\n\n'],
  [/<p(?:\s[^>]*)?>/gi, () => ''],
  [/<label>[\s\S]*?<\/label>/gi, () => ''],
]

export function htmlToMarkdown(html: string): string {
  // Code keeps every character: it waits outside until the other rules have run.
  const fences: string[] = []
  const prepared = html
    .replaceAll('\u0000', '')
    .replace(/<figure[^>]*data-sketch[^>]*>[\s\S]*?<\/figure>/gi, () => '\n\n*[sketch]*\n\n')
    .replace(/<img[^>]*>/gi, () => '*[image]*')
    .replace(/<pre[^>]*>\s*<code[^>]*>([\s\S]*?)<\/code>\s*<\/pre>/gi, (_, code: string) => {
      fences.push(`\`\`\`\n${decodeEntities(withoutTags(code))}\n\`\`\``)
      return `\n\n\u0000${fences.length - 1}\u0000\n\n`
    })
  const marked = rules.reduce((text, [pattern, replace]) => text.replace(pattern, replace), prepared)
  return (
    decodeEntities(withoutTags(marked))
      .replace(/\n{3,}/g, () => '\n\n')
      .trim()
      // oxlint-disable-next-line no-control-regex
      .replace(/\u0000(\d+)\u0000/g, (_, index: string) => fences[Number(index)]!)
  )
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
.body p{white-space:pre-line}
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
      `<p class="meta">${escapeHtmlText(meta)}</p>`,
      entry.title && `<h3>${escapeHtmlText(entry.title)}</h3>`,
      entry.prompt && `<blockquote class="prompt">${escapeHtmlText(entry.prompt)}</blockquote>`,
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
