import type { PdfAnswer, PdfRequest, TextFileAnswer, TextFileRequest } from '@bridge/appBridge.ts'
import { getBridge } from './bridge.ts'

export async function exportPdfDocument(request: PdfRequest): Promise<PdfAnswer> {
  const bridge = getBridge()
  return bridge?.exportPdf ? bridge.exportPdf(request) : printDocument(request.html)
}

async function printDocument(html: string): Promise<PdfAnswer> {
  try {
    const frame = document.createElement('iframe')
    Object.assign(frame.style, { position: 'fixed', width: '0', height: '0', border: '0', opacity: '0' })
    const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
    frame.srcdoc = html
    document.body.append(frame)
    // Removing the frame while the print dialog is open would empty the page being printed.
    setTimeout(() => frame.remove(), 60_000)
    await loaded
    frame.contentWindow?.focus()
    frame.contentWindow?.print()
    return { ok: true, path: '' }
  } catch (error) {
    return { ok: false, error: (error instanceof Error && error.message) || 'Could not print.' }
  }
}

export async function saveTextDocument({
  mime = 'text/plain',
  ...request
}: TextFileRequest & { readonly mime?: string }): Promise<TextFileAnswer> {
  const bridge = getBridge()
  if (bridge?.saveTextFile) return bridge.saveTextFile(request)
  const address = URL.createObjectURL(new Blob([request.content], { type: mime }))
  const link = document.createElement('a')
  link.href = address
  link.download = request.defaultName ?? 'export.txt'
  link.click()
  setTimeout(() => URL.revokeObjectURL(address), 1000)
  return { saved: true }
}
