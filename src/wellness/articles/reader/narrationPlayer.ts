import { oneLine } from '@/dates/dates.ts'
import { narrationClips } from './narrationClips.ts'

/** One element plays every clip, so at most one file is held. */
let element: HTMLAudioElement | null = null
/** Advanced by every play and every stop: what an earlier clip still reports is ignored. */
let token = 0

export const hasNarration = (articleId: number): boolean => Boolean(narrationClips.clips[articleId]?.length)

/** A text whose length differs from the recorded one has been edited since, and has no clip. */
export function narrationClipUrl(articleId: number, block: number, text?: string): string | null {
  const clip = narrationClips.clips[articleId]?.[block]
  if (!clip) return null
  const [file, length] = clip
  return text === undefined || oneLine(text).length === length ? `./narration/${file}` : null
}

type ClipOptions = {
  readonly rate?: number
  readonly onEnd?: () => void
  readonly onError?: () => void
}

export function playNarrationClip(url: string, { rate = 1, onEnd, onError }: ClipOptions = {}): void {
  stopNarration()
  const own = token
  /** Only the first of several reports counts: a missing file fails both to load and to play. */
  const report = (then?: () => void) => () => {
    if (own !== token) return
    token += 1
    then?.()
  }
  const audio = (element ??= new Audio())
  audio.onended = report(onEnd)
  audio.onerror = report(onError)
  audio.preload = 'auto'
  audio.src = url
  audio.playbackRate = rate
  audio.play().catch((error: unknown) => {
    // A pause before the first sound also ends here; the clip goes on when it is resumed.
    if (!(error instanceof DOMException && error.name === 'AbortError')) report(onError)()
  })
}

export function setNarrationRate(rate: number): void {
  if (element) element.playbackRate = rate
}

export const pauseNarration = (): void => element?.pause()

export function resumeNarration(): void {
  element?.play().catch(() => {})
}

export function stopNarration(): void {
  token += 1
  if (!element) return
  element.onended = null
  element.onerror = null
  element.pause()
  element.removeAttribute('src')
  element.load()
}
