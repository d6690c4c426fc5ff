const marks = /["{}[\],]/g
const endOfText = /["\\]/g
const space = /\s*/y

/** As in "\\u00e4". */
const LONGEST_ESCAPE = 6

/** With the space at its end, no escaped character stands so near to it that it could pass for a cut one. */
function* padded(source: Iterable<string>): Generator<string> {
  yield* source
  yield ' '.repeat(LONGEST_ESCAPE)
}

/**
 * Walks through a JSON text that may be longer than any string can be. Only what is asked for is ever held whole: one
 * value with `value`, the pieces of a long text with `text`. What the caller leaves out of a record or list is passed over.
 */
export class JsonPieces {
  private piece = ''
  private at = 0
  private readonly source: Iterator<string>
  /** The value before which the reader stands has not been asked for yet. */
  private isDue = true

  constructor(source: Iterable<string>) {
    this.source = padded(source)
  }

  /** Reads on; what lies behind is let go. */
  private more(): boolean {
    const { done, value } = this.source.next()
    if (done) return false
    this.piece = this.piece.slice(this.at) + value
    this.at = 0
    return true
  }

  /** The next character that is no white space; empty at the end. */
  private next(): string {
    for (;;) {
      space.lastIndex = this.at
      space.test(this.piece)
      this.at = space.lastIndex
      if (this.at < this.piece.length) return this.piece[this.at]!
      if (!this.more()) return ''
    }
  }

  private take(wanted: string): string {
    const found = this.next()
    if (found === '' || !wanted.includes(found))
      throw new SyntaxError(`"${found}" stands where "${wanted}" should.`)
    this.at += 1
    return found
  }

  /** The text of one value, in the pieces in which it comes. No piece ends within an escaped character. */
  private *raw(): Generator<string> {
    this.isDue = false
    if (this.next() === '') throw new SyntaxError('A value is missing.')
    let depth = 0
    let isText = false
    let from = this.at
    for (;;) {
      const mark = isText ? endOfText : marks
      mark.lastIndex = from
      const index = mark.exec(this.piece)?.index ?? this.piece.length
      const found = this.piece[index]
      if (found === undefined || (found === '\\' && index + LONGEST_ESCAPE > this.piece.length)) {
        yield this.piece.slice(this.at, index)
        this.at = index
        if (this.more()) from = 0
        else if (depth === 0 && !isText) return
        else throw new SyntaxError('The text ends too early.')
        continue
      }
      from = index + 1
      if (found === '\\') from += 1
      else if (found === '"') isText = !isText
      else if (found === '{' || found === '[') depth += 1
      // A number or word ends before the mark, everything else with it.
      else if (depth === 0) from = index
      else if (found !== ',') depth -= 1
      if (depth > 0 || isText) continue
      yield this.piece.slice(this.at, from)
      this.at = from
      return
    }
  }

  private pass(): void {
    for (const _ of this.raw());
  }

  private *parts(open: string, close: string, begin: () => string): Generator<string> {
    this.isDue = false
    this.take(open)
    if (this.next() === close) return void this.take(close)
    do {
      const name = begin()
      this.isDue = true
      yield name
      if (this.isDue) this.pass()
    } while (this.take(`,${close}`) === ',')
  }

  /** What the next value begins with: a brace, a bracket, a quotation mark or its first letter. */
  kind(): string {
    return this.next()
  }

  value(): unknown {
    return JSON.parse([...this.raw()].join(''))
  }

  /** The names of a record's members; each value is there to be asked for until the next name. */
  members(): Generator<string> {
    return this.parts('{', '}', () => {
      const name = String(this.value())
      this.take(':')
      return name
    })
  }

  *entries(): Generator<unknown> {
    for (const _ of this.parts('[', ']', () => '')) yield this.value()
  }

  /** To be read to its end, as a reader does that is asked for its `end`. */
  *text(): Generator<string> {
    let isFirst = true
    let before = ''
    for (const piece of this.raw()) {
      // The quotation marks stand at the two ends, and the last one may come alone.
      if (before) yield JSON.parse(`"${before}"`) as string
      before = isFirst ? piece.slice(1) : piece
      isFirst &&= piece === ''
    }
    yield JSON.parse(`"${before}`) as string
  }

  /** Reads up to the end, and throws when anything stands there. */
  end(): void {
    if (this.next() !== '') throw new SyntaxError('There is more than one value.')
  }
}
