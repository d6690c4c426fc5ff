export type Trigger = {
  readonly kind: 'blocks' | 'notes'
  /** What was typed after the sign. */
  readonly query: string
  /** How many characters before the caret the sign begins. */
  readonly length: number
}

/** Looks for a "/" or "[[" in the text that ends at the caret. A "/" with a space behind it is a sign of the sentence. */
export function findTrigger(before: string, allowNoteLinks: boolean): Trigger | null {
  const link = allowNoteLinks ? /\[\[([^\]\n]{0,40})$/.exec(before) : null
  if (link) return { kind: 'notes', query: link[1]!, length: link[0].length }
  const slash = /(?:^|\s)(\/((?:[a-z0-9][a-z0-9 ]{0,19})?))$/i.exec(before)
  return slash && { kind: 'blocks', query: slash[2]!, length: slash[1]!.length }
}
