import type { ArticleBlock } from '../article.ts'
import {
  narrationClipUrl,
  pauseNarration,
  playNarrationClip,
  resumeNarration,
  setNarrationRate,
  stopNarration,
} from './narrationPlayer.ts'
import { cancelSpeech, pauseSpeech, resumeSpeech, speak, splitSentences } from './speech.ts'

export type Reading = { readonly block: number | null; readonly paused: boolean }

export const idle: Reading = { block: null, paused: false }

const paragraphGapMs = 250
const headingGapMs = 350
const sentenceGapMs = 90
/** The system's voices are a little hasty. */
const speechRateFactor = 0.95

type ReadAloudOptions = {
  readonly articleId: number
  readonly blocks: readonly ArticleBlock[]
  /** Asked before each block; without clips the system's voice reads. */
  readonly wantsClips: () => boolean
  readonly onChange: (reading: Reading) => void
}

/** Silences whatever article is read aloud, for its listener to resume. */
export let pauseReading = (): void => {}

export type ReadAloud = ReturnType<typeof createReadAloud>

/** Reads an article block by block. */
export function createReadAloud({ articleId, blocks, wantsClips, onChange }: ReadAloudOptions) {
  let reading = idle
  let speed = 1
  let engine: 'clip' | 'speech' = 'clip'
  /** What follows the present silence. A pause holds it back. */
  let next: { readonly afterMs: number; readonly go: () => void } | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function show(now: Reading) {
    reading = now
    onChange(now)
  }

  function silence() {
    clearTimeout(timer)
    next = null
    stopNarration()
    cancelSpeech()
  }

  function waitForNext() {
    if (!next || reading.paused) return
    const { go, afterMs } = next
    timer = setTimeout(() => {
      next = null
      go()
    }, afterMs)
  }

  function after(afterMs: number, go: () => void) {
    next = { afterMs, go }
    waitForNext()
  }

  function speakPieces([piece, ...rest]: readonly string[], onDone: () => void) {
    if (piece === undefined) return onDone()
    engine = 'speech'
    speak(piece, speed * speechRateFactor, () =>
      rest.length ? after(sentenceGapMs, () => speakPieces(rest, onDone)) : onDone(),
    )
  }

  function read(index: number) {
    silence()
    const block = blocks[index]
    if (!block) return show(idle)
    show({ block: index, paused: false })

    const goOn = () => after(block.kind === 'heading' ? headingGapMs : paragraphGapMs, () => read(index + 1))
    const speakBlock = () => speakPieces(splitSentences(block.text), goOn)
    const clip = wantsClips() ? narrationClipUrl(articleId, index, block.text) : null
    if (!clip) return speakBlock()
    engine = 'clip'
    playNarrationClip(clip, { rate: speed, onEnd: goOn, onError: () => after(0, speakBlock) })
  }

  function pause() {
    if (reading.block === null || reading.paused) return
    show({ ...reading, paused: true })
    if (next) clearTimeout(timer)
    else if (engine === 'clip') pauseNarration()
    else pauseSpeech()
  }

  return {
    start() {
      pauseReading = pause
      read(reading.block ?? 0)
    },
    pause,

    resume() {
      if (!reading.paused) return
      show({ ...reading, paused: false })
      if (next) waitForNext()
      else if (engine === 'clip') resumeNarration()
      else resumeSpeech()
    },

    stop() {
      silence()
      show(idle)
    },

    /** Heard at once in a clip, and from the next piece on in speech. */
    setSpeed(value: number) {
      speed = value
      setNarrationRate(value)
    },
  }
}
