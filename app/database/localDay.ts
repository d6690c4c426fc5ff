/** The local day key of a stored time; null when the text is no time. */
export function localDay(time: string | null): string | null {
  const date = new Date(time ?? '')
  if (Number.isNaN(date.getTime())) return null
  const two = (value: number) => String(value).padStart(2, '0')
  return `${String(date.getFullYear()).padStart(4, '0')}-${two(date.getMonth() + 1)}-${two(date.getDate())}`
}
