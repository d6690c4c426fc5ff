const stepMs = 40

export type FileVoice = {
  readonly hasEnded: boolean
  setLoop(loop: boolean): void
  /** Resolves when the file sounds, rejects when the platform refuses it. `resume` goes on where it was paused. */
  play(src: string, options: { readonly loop: boolean; readonly resume: boolean }): Promise<void>
  /** Moves the volume there; a newer fade or level replaces this one, and `then` is not called any more. */
  fadeTo(volume: number, seconds: number, then?: () => void): void
  pause(options?: { readonly rewind?: boolean }): void
}

const clampVolume = (volume: number) => Math.min(1, Math.max(0, volume))

/** The user's own files, through one audio element that is made for the first of them and kept. */
export function createFileVoice(events: { onEnded(): void; onError(): void }): FileVoice {
  let element: HTMLAudioElement | null = null
  let source = ''
  let fade: ReturnType<typeof setInterval> | undefined

  function getElement(): HTMLAudioElement {
    if (element) return element
    element = new Audio()
    element.preload = 'auto'
    element.addEventListener('ended', events.onEnded)
    element.addEventListener('error', events.onError)
    return element
  }

  function rewind(): void {
    try {
      if (element) element.currentTime = 0
    } catch {
      // A file that is not loaded yet is at its start anyway.
    }
  }

  return {
    get hasEnded() {
      return element?.ended ?? false
    },
    setLoop(loop) {
      if (element) element.loop = loop
    },
    async play(src, { loop, resume }) {
      const player = getElement()
      clearInterval(fade)
      const isNew = src !== source
      if (isNew) {
        source = src
        player.src = src
      }
      if (isNew || !resume) {
        rewind()
        player.volume = 0
      }
      player.loop = loop
      await player.play()
    },
    fadeTo(volume, seconds, then) {
      clearInterval(fade)
      const player = element
      if (!player) return
      if (!(seconds > 0)) {
        player.volume = clampVolume(volume)
        then?.()
        return
      }
      const from = player.volume
      const startedAt = performance.now()
      fade = setInterval(() => {
        const progress = Math.min(1, (performance.now() - startedAt) / (seconds * 1000))
        player.volume = clampVolume(from + (volume - from) * (1 - (1 - progress) ** 2))
        if (progress < 1) return
        clearInterval(fade)
        then?.()
      }, stepMs)
    },
    pause(options) {
      clearInterval(fade)
      element?.pause()
      if (options?.rewind) rewind()
    },
  }
}
