import { inflateSync } from 'node:zlib'

/** The text of a PDF that a browser printed, good enough to search for a word in it. */
export function pdfText(pdf: Buffer): string {
  const streams: string[] = []
  const source = pdf.toString('latin1')
  for (const match of source.matchAll(/stream\r?\n/g)) {
    const start = match.index + match[0].length
    const end = source.indexOf('endstream', start)
    try {
      streams.push(inflateSync(pdf.subarray(start, end)).toString('latin1'))
    } catch {
      // A picture or a font.
    }
  }
  // Fonts of variable weight are printed letter by letter, with short codes.
  const letters = new Map<string, string>()
  const letter = (code: number) => String.fromCharCode(code)
  for (const map of streams.filter((text) => text.includes('begincmap'))) {
    for (const [, glyph, code] of map.matchAll(/^<([0-9A-F]{2,4})> <([0-9A-F]{4})>$/gim))
      letters.set(glyph!.toUpperCase(), letter(Number.parseInt(code!, 16)))
    for (const [, from, to, code] of map.matchAll(/^<([0-9A-F]{2,4})> <([0-9A-F]{2,4})> <([0-9A-F]{4})>$/gim))
      for (let glyph = Number.parseInt(from!, 16); glyph <= Number.parseInt(to!, 16); glyph++)
        letters.set(
          glyph.toString(16).toUpperCase().padStart(from!.length, '0'),
          letter(Number.parseInt(code!, 16) + glyph - Number.parseInt(from!, 16)),
        )
  }
  return streams
    .flatMap((text) => [...text.matchAll(/<([0-9A-F]+)>/gi)])
    .map(([, glyphs]) =>
      (glyphs!.match(glyphs!.length === 2 ? /../g : /.{4}/g) ?? [])
        .map((glyph) => letters.get(glyph.toUpperCase()) ?? '')
        .join(''),
    )
    .join('')
}
