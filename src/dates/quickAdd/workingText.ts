import { standsAlone, type Around } from './words.ts'

type Taking<T> = {
  /** Null for a phrase that only looks like one: the search goes on behind it. */
  readonly read: (match: RegExpExecArray, around: Around) => T | null
  /** Words that lead to the phrase and go with it: "Lunch on friday with Ada" is "Lunch with Ada". */
  readonly leads: string
  /** The phrase is read, and stays in the title. */
  readonly stays?: (around: Around) => boolean
}

/** Far enough to see the words around a phrase, and no further: it is asked for each of them. */
const reach = 60
/** In "Ask Ada to drop by tomorrow" the "by" belongs to the verb. */
const notOfVerb = String.raw`(?<!\b(?:come|drop|pass|stand|stop|swing) (?=by))`

const leadPatterns = new Map<string, RegExp>()
function leadPattern(leads: string): RegExp {
  let pattern = leadPatterns.get(leads)
  if (!pattern) {
    pattern = new RegExp(String.raw`(?<![^\s(])${notOfVerb}(?:(?:${leads}) )+$`, 'iu')
    leadPatterns.set(leads, pattern)
  }
  return pattern
}

/** The two sides of what was taken out, without the punctuation that has nothing left to part. */
function joined(before: string, after: string): string {
  let [left, right] = [before.trimEnd(), after.trimStart()]
  if (left.endsWith('(') && right.startsWith(')'))
    [left, right] = [left.slice(0, -1).trimEnd(), right.slice(1).trimStart()]
  if (left === '') return right.replace(/^[\s.,;:–—-]+/, '')
  if (right === '' || /^[.,;:!?)]/.test(right)) return left.replace(/[\s,;:–—-]+$/, '') + right
  return `${left} ${right}`
}

/** One line of English text with its recognised parts taken out, one after the other. */
export class WorkingText {
  rest: string

  constructor(text: string) {
    this.rest = text.trim().replace(/\s+/g, ' ')
  }

  /** Answers the value of the first phrase that has one, and takes the phrase out. */
  take<T>(expression: RegExp, { read, leads, stays }: Taking<T>): T | null {
    for (const match of this.rest.matchAll(expression)) {
      if (/^["“]/.test(match[0])) continue
      const end = match.index + match[0].length
      const around = {
        before: this.rest.slice(Math.max(0, match.index - reach), match.index),
        after: this.rest.slice(end, end + reach),
      }
      const value = read(match, around)
      if (value === null) continue
      if (!stays?.(around)) this.cut(match.index, end, leads)
      return value
    }
    return null
  }

  has(expression: RegExp): boolean {
    return [...this.rest.matchAll(expression)].some(([found]) => !/^["“]/.test(found))
  }

  private cut(from: number, to: number, leads: string): void {
    const after = this.rest.slice(to)
    // "Snacks for friday" are "Snacks", and "Snacks for friday dinner" are "Snacks for dinner".
    const own = standsAlone(after.slice(0, reach)) ? `${leads}|for` : leads
    this.rest = joined(this.rest.slice(0, from).replace(leadPattern(own), ''), after)
  }
}
