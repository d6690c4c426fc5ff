import { oneLine } from '@/dates/dates.ts'

type Voice = Pick<SpeechSynthesisVoice, 'lang' | 'name' | 'localService'>

const SHORTEST_PIECE = 25

const firstMatch = (text: string, scores: readonly (readonly [RegExp, number])[]) =>
  scores.find(([pattern]) => pattern.test(text))?.[1] ?? 0

/** Clear, natural English voices come first, and of those the ones that need no network. */
export function voiceScore({ lang, name, localService }: Voice): number {
  return (
    (/^en/i.test(lang) ? 20 : 0) +
    firstMatch(lang, [
      [/en[-_]in/i, 6],
      [/en[-_]us/i, 5],
      [/en[-_]gb/i, 4],
    ]) +
    (/natural/i.test(name) ? 100 : 0) +
    (/neural|online/i.test(name) ? 40 : 0) +
    (localService ? 0 : -30) +
    firstMatch(name, [
      [/aria|jenny|neerja|libby|sonia|ryan|guy/i, 30],
      [/zira|hazel|susan/i, 15],
      [/david|mark|george/i, 8],
    ]) +
    (/espeak|compact|anna/i.test(name) ? -20 : 0)
  )
}

const synthesis = (): SpeechSynthesis | undefined => globalThis.speechSynthesis

export const pickBestVoice = (): SpeechSynthesisVoice | undefined =>
  [...(synthesis()?.getVoices() ?? [])].sort((a, b) => voiceScore(b) - voiceScore(a))[0]

/** Pieces of a text that are worth an utterance of their own: a very short sentence joins its neighbour. */
export function splitSentences(text: string): readonly string[] {
  const pieces: string[] = []
  let carry = ''
  for (const sentence of oneLine(text).split(/(?<=[.!?…])\s+(?=["'(‘“]?[A-Z\d])/)) {
    carry = carry ? `${carry} ${sentence}` : sentence
    if (carry.length < SHORTEST_PIECE) continue
    pieces.push(carry)
    carry = ''
  }
  if (carry) pieces.push([pieces.pop(), carry].filter(Boolean).join(' '))
  return pieces
}

/** Kept here while it sounds: the browser forgets an utterance that nobody holds, and its end is never heard. */
let sounding: SpeechSynthesisUtterance | null = null

/** `onDone` also follows a failure. Without speech on this PC it follows at once. */
export function speak(text: string, rate: number, onDone: () => void): void {
  const speech = synthesis()
  if (!speech) return onDone()
  const utterance = new SpeechSynthesisUtterance(text)
  const voice = pickBestVoice()
  if (voice) {
    utterance.voice = voice
    utterance.lang = voice.lang
  }
  utterance.rate = rate
  utterance.onend = onDone
  utterance.onerror = onDone
  sounding = utterance
  speech.speak(utterance)
}

export const pauseSpeech = (): void => synthesis()?.pause()
export const resumeSpeech = (): void => synthesis()?.resume()

export function cancelSpeech(): void {
  if (sounding) sounding.onend = sounding.onerror = null
  sounding = null
  synthesis()?.cancel()
  // A pause would outlive the speech that it stopped.
  synthesis()?.resume()
}

/** Calls back now and whenever the system's voices change. */
export function watchVoices(onChange: (hasVoices: boolean) => void): () => void {
  const speech = synthesis()
  const tell = () => onChange(Boolean(speech?.getVoices().length))
  tell()
  speech?.addEventListener('voiceschanged', tell)
  return () => speech?.removeEventListener('voiceschanged', tell)
}
