/** How long ago something was read or said; empty for what is no time. */
export function groveTimeAgo(iso: string | null | undefined, now: Date = new Date()): string {
  const time = Date.parse(iso ?? '')
  if (Number.isNaN(time)) return ''
  const minutes = Math.round((now.getTime() - time) / 60_000)
  if (minutes < 1) return 'just now'
  if (minutes < 60) return `${minutes} min ago`
  const hours = Math.round(minutes / 60)
  return hours < 24 ? `${hours} h ago` : `${Math.round(hours / 24)} d ago`
}
