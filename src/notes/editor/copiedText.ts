import { Fragment, Slice, type Node, type ResolvedPos } from '@tiptap/pm/model'
import type { EditorState } from '@tiptap/pm/state'

/** A point of a list as it is written without looks: behind its sign, with all that belongs to it moved in below. */
export function listPoint(text: string, number: number | null, isDone: boolean | null): string {
  const sign = number === null ? '- ' : `${number}. `
  const box = isDone === null ? '' : isDone ? '[x] ' : '[ ] '
  return `${sign}${box}${text.replace(/\n(?=.)/g, `\n${' '.repeat(sign.length)}`)}`
}

const isItem = ({ type }: Node): boolean => type.name === 'listItem' || type.name === 'taskItem'

/** What stands between two positions inside a block. */
function textIn(block: Node, from: number, to: number): string {
  if (block.isTextblock) return block.textBetween(from, to, '', '\n')
  const parts: string[] = []
  block.forEach((child, offset, index) => {
    const start = Math.max(0, from - offset - 1)
    const end = Math.min(child.content.size, to - offset - 1)
    if (child.isLeaf || start > end) return
    const text = textIn(child, start, end)
    // Of a point that begins before the selection only what lies below it is copied.
    const isPoint = isItem(child) && start < child.firstChild!.nodeSize
    const number = block.type.name === 'orderedList' ? Number(block.attrs.start) + index : null
    parts.push(isPoint ? listPoint(text, number, child.attrs.checked ?? null) : text)
  })
  return parts.join('\n')
}

/** The selection for a mail or a messenger, which take no looks: lists keep their signs, numbers and boxes. */
export function copiedText({ selection: { $from, from, to } }: EditorState): string {
  const depth = $from.sharedDepth(to)
  const top = isItem($from.node(depth)) ? depth - 1 : depth
  return textIn($from.node(top), from - $from.start(top), to - $from.start(top))
}

/** A text that comes without looks. Each line is one here too: an empty one keeps the verses of a poem apart. */
export function pastedText(text: string, $at: ResolvedPos): Slice {
  const { schema } = $at.doc.type
  const lines = text.split(/\r\n?|\n/)
  const wordsOf = (line: string) => (line ? schema.text(line, $at.marks()) : undefined)
  return new Slice(Fragment.from(lines.map((line) => schema.node('paragraph', null, wordsOf(line)))), 0, 0)
}
