import { installPaginator } from './paginator.ts'
import { escapeHtml } from './pdfBody.ts'

export { escapeHtml, sanitizeBody } from './pdfBody.ts'

export type PdfDocumentOptions = {
  readonly title: string
  readonly css: string
  /**
   * `section` elements, each on pages of its own. `data-page` names the kind of its pages, `data-nopno="1"` leaves them
   * without a number. Inside, `fl-head` comes first, the children of `fl-body` flow, and those of `fl-float` lie on the
   * first page.
   */
  readonly sections: string
  readonly fontCss: string
  /** Distance of the ruled lines in pixels; 0 for none. */
  readonly grid?: number
  /** "of" writes "2 / 5". */
  readonly pno?: 'n' | 'of'
  readonly bodyClass?: string
  /** Colour of the ruled lines. */
  readonly rules?: string
}

const baseCss = `
@page{size:A4;margin:0}
*{box-sizing:border-box}
html,body{margin:0;padding:0}
body{font-family:"Plus Jakarta Sans",system-ui,sans-serif;color:#2b2723;-webkit-print-color-adjust:exact;print-color-adjust:exact}
h1,h2,h3,h4,p,ul,ol,blockquote,pre,figure{margin:0}
#src{display:none}
.page{position:relative;width:210mm;height:296.6mm;overflow:hidden;break-after:page}
.page:last-child{break-after:auto}
.pg-in{position:absolute;overflow:hidden;contain:strict}
.pg-no{position:absolute}
.fl-body img{display:block;max-width:100%;max-height:210mm;width:auto;height:auto}
.lnk{color:#2c6a9b;text-decoration:underline}
.url{color:#7a746c;font-size:.85em;overflow-wrap:anywhere}
code,pre{font-family:"JetBrains Mono",ui-monospace,monospace}
code{font-size:.88em}
p,h1,h2,h3,pre{white-space:pre-wrap}
p:empty{height:1lh}
p,li,h1,h2,h3,pre,blockquote{overflow-wrap:anywhere}
p,li,td,th,h1,h2,h3,pre,div,.labels span{unicode-bidi:plaintext}
.fl-body ul[data-type=taskList]{list-style:none;padding:0}
.task{display:flex;gap:9px;list-style:none}
.task>:not(.cb){flex:1;min-width:0}
.cb{flex-shrink:0;width:13px;height:13px;margin-top:calc((1lh - 13px)/2);border:1.4px solid #8a8378;border-radius:3.5px}
.cb.on{border-color:#4c9a5b;background:#4c9a5b url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 12 12'%3E%3Cpath d='M2.5 6.3l2.4 2.4 4.7-5' fill='none' stroke='white' stroke-width='1.8' stroke-linecap='round' stroke-linejoin='round'/%3E%3C/svg%3E")}
li.continued{list-style:none}
`

const makeNonce = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(12)), (byte) => byte.toString(16).padStart(2, '0')).join(
    '',
  )

let fonts: Promise<string> | undefined
/** Fetched when the first document asks for it. */
export function loadPdfFonts(): Promise<string> {
  fonts ??= import('./pdfFonts.ts').then(({ pdfFontCss }) => pdfFontCss)
  return fonts
}

/** A complete document that lays itself out on pages when its `__pdfReady` is called, and fetches nothing. */
export function buildPdfDocument({
  title,
  css,
  sections,
  fontCss,
  grid = 0,
  pno = 'n',
  bodyClass = '',
  rules = '',
}: PdfDocumentOptions): string {
  const nonce = makeNonce()
  const policy = `default-src 'none'; img-src data:; style-src 'unsafe-inline'; font-src data:; script-src 'nonce-${nonce}'`
  return `<!doctype html><html lang="en"><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${policy}"><title>${escapeHtml(title)}</title><style>${fontCss}${baseCss}${css}</style></head><body class="${escapeHtml(bodyClass)}" data-grid="${grid}" data-pno="${pno}" data-rules="${escapeHtml(rules)}"><div id="src">${sections}</div><div id="out"></div><script nonce="${nonce}">(${installPaginator.toString()})()</script></body></html>`
}
