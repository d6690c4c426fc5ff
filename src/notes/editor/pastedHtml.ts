import { isSafeAddress } from './addresses.ts'

/** Blocks that a line of cells cannot hold. */
const largeParts = 'ul,ol,h1,h2,h3,h4,h5,h6,pre,blockquote,p ~ p,div ~ div'

const elementOf = (document: Document, name: string, ...content: readonly (string | Node)[]) => {
  const element = document.createElement(name)
  element.append(...content)
  return element
}

const unwrap = (element: Element) => element.replaceWith(...element.childNodes)

/** One line a row: a table that only places things on the page falls into its parts instead. */
function flattenTable(table: HTMLTableElement): void {
  const { ownerDocument: document } = table
  const rows = Array.from(table.rows)
  const isData = rows.some((row) => row.cells.length > 1) && !table.querySelector(largeParts)
  const lines = rows.flatMap((row) => {
    const cells = Array.from(row.cells)
    while (isData && cells.length > 1 && !cells.at(-1)!.textContent.trim()) cells.pop()
    if (!isData) return cells.map((cell) => elementOf(document, 'div', ...cell.childNodes))
    for (const part of row.querySelectorAll('p,div')) unwrap(part)
    for (const lineBreak of row.querySelectorAll('br')) lineBreak.replaceWith(' ')
    const line = cells.flatMap((cell, index) => {
      const isHead = cell.localName === 'th'
      const content = isHead ? [elementOf(document, 'strong', ...cell.childNodes)] : cell.childNodes
      return [...(index > 0 ? [' | '] : []), ...content]
    })
    return elementOf(document, 'p', ...line)
  })
  const caption = table.caption ? [elementOf(document, 'p', ...table.caption.childNodes)] : []
  table.replaceWith(...caption, ...lines)
}

/** Office programs write lists as paragraphs that only look like them. */
function buildOfficeLists(body: HTMLElement): void {
  const { ownerDocument: document } = body
  /** The lists that are open, from the outermost to the one in which the last point stands. */
  let open: { readonly list: Element; readonly level: number }[] = []
  for (const paragraph of body.querySelectorAll('p[style*="mso-list"]')) {
    const [, found] = /mso-list:[^;]*level(\d+)/i.exec(paragraph.getAttribute('style') ?? '') ?? []
    if (!found) continue
    const level = Number(found)
    const marker = paragraph.querySelector('[style*="mso-list:Ignore" i], [style*="mso-list: Ignore" i]')
    const [sign = ''] = /^\(?[\da-z]+[.)]/i.exec(marker?.textContent.trim() ?? '') ?? []
    marker?.remove()

    if (paragraph.previousElementSibling !== open[0]?.list) open = []
    while (open.length > 0 && open.at(-1)!.level > level) open.pop()
    const name = sign ? 'ol' : 'ul'
    if (open.at(-1)?.level === level && open.at(-1)!.list.localName !== name) open.pop()
    if (open.at(-1)?.level !== level) {
      const list = document.createElement(name)
      const start = Number.parseInt(sign.replace('(', ''), 10)
      if (start > 1) list.setAttribute('start', String(start))
      const parent = open.at(-1)?.list.lastElementChild
      if (parent) parent.append(list)
      else paragraph.before(list)
      open.push({ list, level })
    }
    open.at(-1)!.list.append(elementOf(document, 'li', elementOf(document, 'p', ...paragraph.childNodes)))
    paragraph.remove()
  }
}

const boxOf = (item: Element): Element | null =>
  item.querySelector(':scope > input[type=checkbox], :scope > :is(p, label) > input[type=checkbox]')

/** Lists of boxes to tick, as documents and code hosts write them. */
function markChecklists(body: HTMLElement): void {
  for (const list of body.querySelectorAll('ul')) {
    const items = Array.from(list.children).filter((child) => child.matches('li'))
    if (items.length === 0 || !items.every((item) => item.matches('[role=checkbox]') || boxOf(item))) continue
    list.dataset.type = 'taskList'
    for (const item of items as HTMLElement[]) {
      item.dataset.type = 'taskItem'
      item.dataset.checked = String(
        item.getAttribute('aria-checked') === 'true' || Boolean(boxOf(item)?.hasAttribute('checked')),
      )
    }
  }
}

/** Brings what comes from web pages and office documents into the forms that a note has. */
export function readablePaste(html: string): string {
  // From a note: it has these forms already.
  if (html.includes('data-pm-slice')) return html
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const part of body.querySelectorAll('script,style,template,noscript,button,select')) part.remove()
  for (const link of body.querySelectorAll('a[href]'))
    if (!isSafeAddress(link.getAttribute('href')!)) unwrap(link)
  buildOfficeLists(body)
  markChecklists(body)
  for (const table of Array.from(body.querySelectorAll('table')).toReversed()) flattenTable(table)
  for (const heading of body.querySelectorAll('h4,h5,h6'))
    heading.replaceWith(elementOf(body.ownerDocument, 'h3', ...heading.childNodes))
  // The empty lines of a mail.
  for (const lineBreak of body.querySelectorAll('div > br:only-child'))
    if (!lineBreak.parentElement!.textContent.trim())
      lineBreak.replaceWith(elementOf(body.ownerDocument, 'p'))
  return body.innerHTML
}
