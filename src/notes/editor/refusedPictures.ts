import { toastSink } from '@/ui/toasts/toastSink.ts'

/**
 * For what is pasted or dropped: says that pictures stay outside. Answers whether nothing else is in it, so that nothing
 * is left to insert.
 */
export function refusePictures(data: DataTransfer | null): boolean {
  const html = data?.getData('text/html') ?? ''
  // From a note: its drawings come along.
  if (!data || html.includes('data-pm-slice')) return false
  // Office programs add a picture of the very words that they copy.
  const page = new DOMParser().parseFromString(html, 'text/html').body
  const hasWords = (data.getData('text/plain') + page.textContent).trim() !== ''
  const hasPictures = page.querySelector('img') !== null || (data.files.length > 0 && !hasWords)
  if (hasPictures) toastSink()?.("Pictures and files can't be kept in the text.", 'info')
  return hasPictures && !hasWords
}
