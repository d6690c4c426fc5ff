import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { articleBlocks } from '../article.ts'
import { wellnessArticles } from '../articles.ts'
import { createReadAloud, type Reading } from './readAloud.ts'

/** What was heard, and what sounds now. */
let heard: string[]
let ends: () => void
let fails: () => void

class FakeAudio {
  onended: (() => void) | null = null
  onerror: (() => void) | null = null
  playbackRate = 1
  src = ''
  async play() {
    heard.push(this.src)
    ends = () => this.onended?.()
    fails = () => this.onerror?.()
  }
  pause() {
    heard.push('pause')
  }
  load() {}
  removeAttribute() {}
}

class FakeUtterance {
  onend: (() => void) | null = null
  onerror: (() => void) | null = null
  rate = 1
  constructor(readonly text: string) {}
}

const speech = {
  getVoices: () => [],
  speak(utterance: FakeUtterance) {
    heard.push(`"${utterance.text}" at ${utterance.rate}`)
    ends = () => utterance.onend?.()
    fails = () => utterance.onerror?.()
  },
  pause: () => heard.push('pause'),
  resume() {},
  cancel() {},
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('Audio', FakeAudio)
  vi.stubGlobal('speechSynthesis', speech)
  vi.stubGlobal('SpeechSynthesisUtterance', FakeUtterance)
  heard = []
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function open({ clips = true, first = 'Why deep work pays' } = {}) {
  const [heading, ...blocks] = articleBlocks(wellnessArticles[0]!.content).slice(0, 3)
  const states: Reading[] = []
  const reader = createReadAloud({
    articleId: 1,
    blocks: [{ ...heading!, text: first }, ...blocks],
    wantsClips: () => clips,
    onChange: (reading) => states.push(reading),
  })
  const sounds = () => heard.filter((sound) => sound !== 'pause')
  return { reader, sounds, now: () => states.at(-1) }
}

test('reads clip after clip with a breath between them, and rests at the end', () => {
  const { reader, sounds, now } = open()
  reader.start()
  expect(now()).toEqual({ block: 0, paused: false })
  ends()
  vi.advanceTimersByTime(349)
  expect(sounds()).toHaveLength(1)
  vi.advanceTimersByTime(1)
  ends()
  vi.advanceTimersByTime(250)
  expect(sounds()).toEqual(['./narration/1-0.ogg', './narration/1-1.ogg', './narration/1-2.ogg'])
  ends()
  vi.advanceTimersByTime(250)
  expect(now()).toEqual({ block: null, paused: false })
})

test('a pause between two blocks holds the second one back', () => {
  const { reader, sounds, now } = open()
  reader.start()
  ends()
  reader.pause()
  vi.advanceTimersByTime(10_000)
  expect(sounds()).toHaveLength(1)
  expect(now()).toEqual({ block: 0, paused: true })
  reader.resume()
  vi.advanceTimersByTime(350)
  expect(now()).toEqual({ block: 1, paused: false })
  expect(sounds()).toHaveLength(2)
})

test('the system speaks a clip that does not load and a text that was edited, and clips go on after it', () => {
  const { reader, sounds } = open({ first: 'Why it pays' })
  reader.setSpeed(1.2)
  reader.start()
  ends()
  vi.advanceTimersByTime(350)
  fails()
  vi.advanceTimersByTime(0)
  expect(sounds()).toEqual([
    '"Why it pays" at 1.14',
    './narration/1-1.ogg',
    expect.stringContaining('"Deep work means giving'),
  ])
  for (let piece = 0; piece < 5; piece += 1) {
    fails()
    vi.advanceTimersByTime(250)
  }
  expect(sounds()).toContain('./narration/1-2.ogg')
})

test('nothing is heard after a stop, and reading begins anew', () => {
  const { reader, sounds, now } = open({ clips: false })
  reader.start()
  expect(sounds()).toEqual(['"Why deep work pays" at 0.95'])
  const late = ends
  reader.stop()
  late()
  vi.advanceTimersByTime(10_000)
  expect(sounds()).toHaveLength(1)
  expect(now()).toEqual({ block: null, paused: false })
  reader.start()
  expect(now()).toEqual({ block: 0, paused: false })
})
