import { hourMs } from '@/dates/milliseconds.ts'
import { countLabel } from '@/dates/dates.ts'
import { isRecord } from '@/platform/index.ts'
import { Refusal } from '@/platform/refusal.ts'
import { storedValue } from '@/store/storedValue.ts'

type WrongPins = { readonly count: number; readonly last: number }

const none: WrongPins = { count: 0, last: 0 }
const freeTries = 5
const firstWaitMs = 30_000
const longestWaitMs = hourMs

/** Kept on disk: a new start gives no new tries. */
const wrongPins = storedValue<WrongPins>({
  key: 'diary_wrong_pins',
  fallback: none,
  parse: (stored) =>
    isRecord(stored) ? { count: Number(stored.count) || 0, last: Number(stored.last) || 0 } : undefined,
})

const inWords = (ms: number): string =>
  ms < 60_000 ? countLabel(Math.ceil(ms / 1000), 'second') : countLabel(Math.ceil(ms / 60_000), 'minute')

/** Doubles with each wrong PIN from the fifth on. A clock that was set back makes it no longer. */
function waitLeft({ count, last }: WrongPins, now: number): number {
  if (count < freeTries) return 0
  const wait = Math.min(firstWaitMs * 2 ** (count - freeTries), longestWaitMs)
  return Math.min(wait, last + wait - now)
}

/** Answers whether the PIN is right, and refuses to look while there were too many wrong ones. */
export async function tryPin(isRight: () => Promise<boolean>): Promise<boolean> {
  const before = wrongPins.get()
  const left = waitLeft(before, Date.now())
  if (left > 0) throw new Refusal(`Too many wrong PINs. Try again in ${inWords(left)}.`)
  if (await isRight()) {
    forgetWrongPins()
    return true
  }
  const now = Date.now()
  const wrong = { count: before.count + 1, last: now }
  wrongPins.set(wrong)
  const wait = waitLeft(wrong, now)
  if (wait > 0) throw new Refusal(`That PIN didn't work. Try again in ${inWords(wait)}.`)
  return false
}

export function forgetWrongPins(): void {
  if (wrongPins.get().count > 0) wrongPins.set(none)
}
