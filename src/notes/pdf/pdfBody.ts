export const escapeHtml = (value: unknown): string =>
  String(value ?? '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')

/** A `noscript` is read differently where scripts run: what is text here would be markup there. */
const unwanted = 'script,noscript,template,style,iframe,object,embed,link,meta,form,input,button,audio,video'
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

/** A stored text as it may be printed: nothing in it runs, and nothing is fetched. */
export function sanitizeBody(html: string | null | undefined): string {
  const { body } = new DOMParser().parseFromString(`<body>${html ?? ''}</body>`, 'text/html')
  for (const element of body.querySelectorAll(unwanted)) element.remove()
  for (const element of body.querySelectorAll('*'))
    for (const { name } of Array.from(element.attributes))
      if (/^on/i.test(name) || name === 'style' || name === 'srcset') element.removeAttribute(name)
  for (const picture of body.querySelectorAll('img')) {
    const alt = picture.getAttribute('alt')
    if (!/^data:image\//i.test(picture.getAttribute('src') ?? '')) picture.replaceWith(alt ? `[${alt}]` : '')
  }
  for (const link of body.querySelectorAll('a[href]')) printLink(link)
  for (const item of body.querySelectorAll('li[data-checked]')) {
    item.classList.add('task')
    const box = item.ownerDocument.createElement('span')
    box.className = item.getAttribute('data-checked') === 'true' ? 'cb on' : 'cb'
    item.prepend(box)
  }
  for (const label of body.querySelectorAll('li > label')) label.remove()
  return body.innerHTML
}
