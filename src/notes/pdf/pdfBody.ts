import { harmlessBody } from '../harmlessBody.ts'
import { escapeHtml as escapeText } from '../noteText.ts'

/** Also for what stands in an attribute. */
export const escapeHtml = (value: unknown): string =>
  escapeText(String(value ?? '')).replaceAll('"', '&quot;')

const withoutScheme = (address: string): string => address.replace(/^https?:\/\//i, '')

function printLink(link: Element): void {
  const address = link.getAttribute('href') ?? ''
  const text = link.textContent.trim()
  if (/^(?:https?|mailto):/i.test(address) && text && withoutScheme(text) !== withoutScheme(address)) {
    const note = link.ownerDocument.createElement('span')
    note.className = 'url'
    note.textContent = ` (${address})`
    link.after(note)
  }
  link.removeAttribute('href')
  link.classList.add('lnk')
}

/** A stored text as it is printed. */
export function sanitizeBody(html: string | null | undefined): string {
  const body = harmlessBody(html)
  for (const field of body.querySelectorAll('input')) field.remove()
  for (const link of body.querySelectorAll('a')) printLink(link)
  for (const item of body.querySelectorAll('li[data-checked]')) {
    item.classList.add('task')
    const box = item.ownerDocument.createElement('span')
    box.className = item.getAttribute('data-checked') === 'true' ? 'cb on' : 'cb'
    item.prepend(box)
  }
  for (const label of body.querySelectorAll('li > label')) label.remove()
  return body.innerHTML
}
