import caveat from '@fontsource-variable/caveat/files/caveat-latin-wght-normal.woff2?inline'
import mono from '@fontsource-variable/jetbrains-mono/files/jetbrains-mono-latin-wght-normal.woff2?inline'
import sans from '@fontsource-variable/plus-jakarta-sans/files/plus-jakarta-sans-latin-wght-normal.woff2?inline'

const face = (family: string, weights: string, source: string) =>
  `@font-face{font-family:"${family}";font-style:normal;font-weight:${weights};src:url(${source}) format("woff2")}`

export const pdfFontCss =
  face('Plus Jakarta Sans', '200 800', sans) +
  face('Caveat', '400 700', caveat) +
  face('JetBrains Mono', '400', mono)
