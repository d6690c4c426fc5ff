import { isSafeAddress } from './editor/addresses.ts'

/**
 * What could run, send or fetch. And all whose text is written out as it stands: inside a drawing or a formula that text is
 * harmless when it is looked at, and markup when the file is read.
 */
const risky =
  'script,style,noscript,template,iframe,object,embed,link,meta,base,form,button,audio,video,svg,math,xmp,noembed,noframes,plaintext'

/**
 * A stored text as it may leave in a file. A restored or synced text may have come from anywhere: nothing in this one runs,
 * nothing is fetched, and what it leaves open is closed, or it would swallow what stands behind it. On the screen the editor
 * sees to that: it takes only what a note has, from the database as from the clipboard.
 */
export function harmlessBody(html: string | null | undefined): HTMLElement {
  const { body } = new DOMParser().parseFromString(`<body>${html ?? ''}</body>`, 'text/html')
  for (const element of body.querySelectorAll(risky)) element.remove()
  for (const element of body.querySelectorAll('*'))
    for (const { name } of Array.from(element.attributes))
      if (/^on/i.test(name) || name === 'style' || name === 'srcset') element.removeAttribute(name)
  for (const link of body.querySelectorAll('[href]'))
    if (!isSafeAddress(link.getAttribute('href')!)) link.removeAttribute('href')
  for (const picture of body.querySelectorAll('img')) {
    const alt = picture.getAttribute('alt')
    if (!/^data:image\//i.test(picture.getAttribute('src') ?? '')) picture.replaceWith(alt ? `[${alt}]` : '')
  }
  return body
}
