import { differenceInCalendarDays, format, isSameDay } from 'date-fns'
import { formatTimeOfDay, oneLine } from '@/dates/dates.ts'

/** One line of a text: when it holds the searched words, from a few characters `before` them. */
export function noteSnippet(text: string, query = '', length = 120, before = 40): string {
  const line = oneLine(text)
  const found = query ? line.toLowerCase().indexOf(query.toLowerCase()) : -1
  const start = Math.max(0, found - before)
  return `${found > 0 && start > 0 ? '…' : ''}${line.slice(start, start + length)}`
}

export function noteDateLabel(time: string | null | undefined, now: Date = new Date()): string {
  if (!time) return ''
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return ''
  if (isSameDay(date, now)) return formatTimeOfDay(date)
  return format(date, differenceInCalendarDays(now, date) < 7 ? 'EEE' : 'MMM d')
}

export function shortenUrl(address: string): string {
  if (!URL.canParse(address)) return address.length > 28 ? `${address.slice(0, 27)}…` : address
  const { hostname, pathname, search, hash } = new URL(address)
  const hasMore = pathname.length > 1 || search !== '' || hash !== ''
  return `${hostname.replace(/^www\./, '')}${hasMore ? '…' : ''}`
}

export type SnippetPart =
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'address'; readonly text: string; readonly address: string }

/** Long addresses would fill the line. */
export function snippetParts(text: string): readonly SnippetPart[] {
  const parts: SnippetPart[] = []
  let end = 0
  for (const match of text.matchAll(/https?:\/\/[^\s<>"']+/gi)) {
    const address = match[0].replace(/[.,;:!?)\]]+$/, '')
    if (match.index > end) parts.push({ kind: 'text', text: text.slice(end, match.index) })
    parts.push({ kind: 'address', text: shortenUrl(address), address })
    end = match.index + address.length
  }
  if (end < text.length) parts.push({ kind: 'text', text: text.slice(end) })
  return parts
}
