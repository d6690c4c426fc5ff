import { isSafeAddress } from '@/notes/editor/addresses.ts'
import { listPoint } from '@/notes/editor/copiedText.ts'

const blockNames =
  'p,div,ul,ol,li,blockquote,pre,h1,h2,h3,h4,h5,h6,hr,figure,table,caption,thead,tbody,tfoot,tr,td,th'

const marks: Readonly<Record<string, string>> = {
  strong: '**',
  b: '**',
  em: '*',
  i: '*',
  s: '~~',
  strike: '~~',
}

const withSpaces = (text: string): string => text.replaceAll('\u00a0', ' ')

/**
 * Markdown swallows a run of spaces, and makes code of a line that is moved in. Those that do not break are drawn as they
 * were typed.
 */
const shownSpaces = (text: string): string =>
  text.replace(/^[ \t]+|[ \t]{2,}|\t/gm, (spaces) =>
    spaces.replaceAll('\t', '    ').replaceAll(' ', '\u00a0'),
  )

/** A mark must touch its words: a space that was made bold as well stays outside. */
const marked = (text: string, mark: string): string =>
  text.replace(/\S(?:[\s\S]*\S)?/, (words) => `${mark}${words}${mark}`)

function lineOf(node: Node): string {
  if (!(node instanceof Element)) return node.nodeType === Node.TEXT_NODE ? withSpaces(node.textContent!) : ''
  const { localName: name } = node
  if (name === 'br') return '\n\n'
  if (name === 'img') return '*[image]*'
  // The box of a task, which its list has drawn already.
  if (name === 'label') return ''
  const text = Array.from(node.childNodes, lineOf).join('')
  if (name === 'code') return `\`${text}\``
  const address = name === 'a' && node.getAttribute('href')
  if (address && isSafeAddress(address)) return `[${text}](${address})`
  return marks[name] ? marked(text, marks[name]) : text
}

function listOf(list: Element): string {
  const gap = list.querySelector('p') ? '\n\n' : '\n'
  const first = list.localName === 'ol' ? Number(list.getAttribute('start') ?? 1) : null
  const items = Array.from(list.children, (item, index) => {
    const checked = item.getAttribute('data-checked')
    return listPoint(
      blocksOf(item).join(gap),
      first === null ? null : first + index,
      checked === null ? null : checked === 'true',
    )
  })
  return items.join(gap)
}

function quoteOf(quote: Element): string {
  const blocks = blocksOf(quote)
  const isPlain = Array.from(quote.children).every((child) => child.matches('p'))
  return isPlain ? `> ${blocks.join('  ')}` : blocks.join('\n\n').replace(/^/gm, '> ')
}

function blocksIn(block: Element): readonly string[] {
  const { localName: name } = block
  if (block.matches('figure[data-sketch]')) return ['*[sketch]*']
  if (name === 'hr') return ['---']
  if (name === 'pre') return [`\`\`\`\n${withSpaces(block.textContent)}\n\`\`\``]
  if (name === 'ul' || name === 'ol') return [listOf(block)]
  if (name === 'blockquote') return [quoteOf(block)]
  // The first level is the title of the whole diary.
  if (/^h\d$/.test(name)) return [`${'#'.repeat(Number(name[1]) + 1)} ${blocksOf(block).join(' ')}`]
  const lines = blocksOf(block)
  // An empty line keeps the verses of a poem apart.
  return name === 'p' && lines.length === 0 ? ['\u00a0'] : lines
}

/** What stands between empty lines. */
function blocksOf(parent: Element): readonly string[] {
  const blocks: string[] = []
  let line = ''
  const endLine = () => {
    const text = line.replace(/\n{3,}/g, '\n\n').replace(/^\n+|\s+$/g, '')
    if (text) blocks.push(shownSpaces(text))
    line = ''
  }
  for (const node of parent.childNodes)
    if (node instanceof Element && node.matches(blockNames)) {
      endLine()
      blocks.push(...blocksIn(node))
    } else line += lineOf(node)
  endLine()
  return blocks
}

export const htmlToMarkdown = (html: string): string =>
  blocksOf(new DOMParser().parseFromString(html, 'text/html').body).join('\n\n').trimEnd()
