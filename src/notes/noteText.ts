import { onceForEach } from '@/store/onceForEach.ts'

/** Conversions between a note's rich text and plain text. */

const blockEnds = /<(?:br|div|hr|\/p|\/div|\/h[1-6]|\/li|\/blockquote|\/pre)(?:\s[^>]*)?\/?>/gi

const entities: readonly (readonly [RegExp, string])[] = [
  [/&nbsp;/g, ' '],
  [/&amp;/g, '&'],
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&quot;/g, '"'],
  [/&#39;/g, "'"],
]

export function htmlToPlainText(html: string | null | undefined): string {
  const tagless = (html ?? '').replace(blockEnds, '\n').replace(/<[^>]*>/g, '')
  return entities
    .reduce((text, [entity, character]) => text.replace(entity, character), tagless)
    .replace(/\n{3,}/g, '\n\n')
    .trim()
}

export const escapeHtml = (text: string): string =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/** One paragraph a line; blank lines vanish. */
export const plainTextToHtml = (text: string | null | undefined): string =>
  (text ?? '')
    .split(/\n+/)
    .filter((line) => line !== '')
    .map((line) => `<p>${escapeHtml(line)}</p>`)
    .join('')

const longestTitle = 80

/** The first line of a captured text is its title; one that is too long for a title also opens the body. */
export function splitCaptureText(text: string | null | undefined): {
  readonly title: string
  readonly content: string
} {
  const [first = '', ...others] = (text ?? '').trim().split('\n')
  const line = first.trim()
  const rest = others.join('\n').trim()
  if (line.length <= longestTitle) return { title: line, content: plainTextToHtml(rest) }
  return {
    title: `${line.slice(0, longestTitle - 3).trimEnd()}…`,
    content: plainTextToHtml(rest ? `${line}\n${rest}` : line),
  }
}

/** The first picture that stands in the text itself. An address elsewhere would tell its owner that the note was read. */
export const firstPicture = (html: string | null | undefined): string | null =>
  /<img\s[^>]*?src="(data:image\/[^"]+)"/i.exec(html ?? '')?.[1] ?? null

/** What a search looks through. */
export const searchText = onceForEach((note: { readonly title: string; readonly plain_text: string }) =>
  `${note.title}\n${note.plain_text}`.toLowerCase(),
)
