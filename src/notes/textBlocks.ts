/** One paragraph, list or picture of a long text, as it is stored. The same object as long as it has not changed. */
export type TextBlock = {
  readonly html: string
  /** As the database counts them: a character beyond the first 65,536 is one, not two. */
  readonly characters: number
  /** The HTML without the inside of long tags, where pictures stand: quick to read words from. */
  readonly light: string
}

/** Characters from which sending a whole text would hold up the typing. */
export const longText = 20_000

const pairs = /[\ud800-\udbff][\udc00-\udfff]/g

export const textBlock = (html: string): TextBlock => ({
  html,
  characters: html.length - (html.match(pairs)?.length ?? 0),
  light: html.replace(/<(\w+)\s[^>]{200,}>/g, '<$1>'),
})

export const charactersIn = (blocks: readonly TextBlock[]): number =>
  blocks.reduce((sum, block) => sum + block.characters, 0)

export const htmlOfBlocks = (blocks: readonly TextBlock[]): string =>
  blocks.map((block) => block.html).join('')

/** What to put in the place of `removed` characters that stand behind the first `kept`. */
export type TextSplice = { readonly kept: number; readonly removed: number; readonly added: string }

export function spliceBetween(before: readonly TextBlock[], after: readonly TextBlock[]): TextSplice {
  let start = 0
  while (start < before.length && start < after.length && before[start] === after[start]) start += 1
  let end = 0
  const shorter = Math.min(before.length, after.length) - start
  while (end < shorter && before[before.length - 1 - end] === after[after.length - 1 - end]) end += 1
  return {
    kept: charactersIn(before.slice(0, start)),
    removed: charactersIn(before.slice(start, before.length - end)),
    added: htmlOfBlocks(after.slice(start, after.length - end)),
  }
}
