import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { describe, expect, it } from 'vitest'
import { accentPresets } from '@/settings/accents.ts'
import { itemColors } from './itemColors.ts'

type Rgb = readonly [number, number, number]

const css = readFileSync(new URL('./tokens.css', import.meta.url), 'utf8').replace(/\/\*[\s\S]*?\*\//g, '')
const linear = (v: number) => (v <= 0.04045 ? v / 12.92 : ((v + 0.055) / 1.055) ** 2.4)
const gamma = (v: number) => (v <= 0.0031308 ? 12.92 * v : 1.055 * v ** (1 / 2.4) - 0.055)
const fromHex = (hex: string) =>
  [1, 3, 5].map((at) => linear(Number.parseInt(hex.slice(at, at + 2), 16) / 255)) as unknown as Rgb

function fromOklch(l: number, c: number, h: number): Rgb {
  const a = c * Math.cos((h * Math.PI) / 180)
  const b = c * Math.sin((h * Math.PI) / 180)
  const x = (l + 0.3963377774 * a + 0.2158037573 * b) ** 3
  const y = (l - 0.1055613458 * a - 0.0638541728 * b) ** 3
  const z = (l - 0.0894841775 * a - 1.291485548 * b) ** 3
  const rgb = [
    4.0767416621 * x - 3.3077115913 * y + 0.2309699292 * z,
    -1.2684380046 * x + 2.6097574011 * y - 0.3413193965 * z,
    -0.0041960863 * x - 0.7034186147 * y + 1.707614701 * z,
  ]
  return rgb.map((v) => Math.min(1, Math.max(0, v))) as unknown as Rgb
}

function toOklch([r, g, b]: Rgb) {
  const x = Math.cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b)
  const y = Math.cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b)
  const z = Math.cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b)
  const a = 1.9779984951 * x - 2.428592205 * y + 0.4505937099 * z
  const bb = 0.0259040371 * x + 0.7827717662 * y - 0.808675766 * z
  return {
    l: 0.2104542553 * x + 0.793617785 * y - 0.0040720468 * z,
    c: Math.hypot(a, bb),
    h: (Math.atan2(bb, a) * 180) / Math.PI,
  }
}

const luminance = ([r, g, b]: Rgb) => 0.2126 * r + 0.7152 * g + 0.0722 * b
function contrast(one: Rgb, other: Rgb): number {
  const [low, high] = [luminance(one), luminance(other)].toSorted((a, b) => a - b) as [number, number]
  return (high + 0.05) / (low + 0.05)
}

/** What a screen shows of a colour that lets a part of the surface through. */
const laid = (top: Rgb, share: number, surface: Rgb) =>
  top.map((v, index) => linear(gamma(v) * share + gamma(surface[index]!) * (1 - share))) as unknown as Rgb

/** The few forms of CSS arithmetic that the accent variables use. */
function calculate(text: string, names: Record<string, number>): number {
  const js = text
    .replace(/calc/g, '')
    .replace(/\b(min|max|cos)\(/g, 'Math.$1(')
    .replace(/1deg/g, String(Math.PI / 180))
  return new Function(...Object.keys(names), `return ${js}`)(...Object.values(names)) as number
}

/** Splits at blanks outside brackets. */
function parts(text: string): string[] {
  let depth = 0
  const marked = [...text].map((char) => {
    if (char === '(') depth += 1
    if (char === ')') depth -= 1
    return char === ' ' && depth === 0 ? '\n' : char
  })
  return marked.join('').split('\n')
}

function palette(theme: 'dark' | 'light', accent: string) {
  const block = css.slice(css.indexOf(`:root[data-theme='${theme}']`)).split('}')[0] ?? ''
  const raw = Object.fromEntries(
    [...block.matchAll(/(--[\w-]+):\s*([^;]+);/g)].map((match) => [match[1], match[2]?.replace(/\s+/g, ' ')]),
  )
  const share = (name: string) =>
    Number.parseFloat(/\/ ([\d.]+)%/.exec(raw[`--${name}`] ?? '')?.[1] ?? '100') / 100
  const color = (name: string): Rgb => {
    const value = (raw[`--${name}`] ?? '').replace(
      /var\((--accent-depth)\)/g,
      (_: string, key: string) => raw[key] ?? '',
    )
    if (value.startsWith('#')) return fromHex(value)
    const [, r, g, b] = /^rgb\((\d+) (\d+) (\d+)/.exec(value) ?? []
    if (r) return [r, g, b].map((part) => linear(Number(part) / 255)) as unknown as Rgb
    const inner = value
      .replace(/^oklch\(\s*/, '')
      .replace(/\s*\)$/, '')
      .replace(/ \/ [\d.]+%$/, '')
    if (!inner.startsWith('from')) {
      const [l = '', c = '', h = ''] = inner.split(' ')
      return fromOklch(Number.parseFloat(l) / 100, Number(c), Number(h))
    }
    const own = toOklch(fromHex(accent))
    const [l = '', c = '', h = ''] = parts(inner.replace(/^from var\(--primary-color\) /, ''))
    return fromOklch(calculate(l, own), calculate(c, own), calculate(h, own))
  }
  /** A colour as it stands on a surface. */
  return (name: string, surface?: string) =>
    surface ? laid(color(name), share(name), color(`surface-${surface}`)) : color(name)
}

describe.each(['dark', 'light'] as const)('%s theme', (theme) => {
  const color = palette(theme, '#E0572F')

  it.each(['text-strong', 'text-normal', 'text-muted', 'success', 'warning', 'danger'])(
    'reads %s on every surface',
    (ink) => {
      for (const surface of ['sunken', 'page', 'card', 'raised', 'overlay', 'field'])
        expect(contrast(color(ink), color(`surface-${surface}`)), surface).toBeGreaterThanOrEqual(4.5)
    },
  )

  it.each([
    [4.5, 'accent-ink', 'accent-fill'],
    [4.5, 'accent-text', 'accent-soft'],
    [4.5, 'text-strong', 'fill-hover'],
    [4.5, 'text-strong', 'fill-pressed'],
    [4.5, 'danger-ink', 'danger-fill'],
    [4.5, 'danger-ink', 'danger-fill-hover'],
    [4.5, 'danger', 'danger-soft'],
    [3, 'text-muted', 'fill-pressed'],
  ])('reads with %s : 1 a button of %s on %s', (least, ink, fill) => {
    for (const surface of ['page', 'card', 'raised', 'overlay'])
      expect(contrast(color(ink), color(fill, surface)), surface).toBeGreaterThanOrEqual(least)
  })

  it('reads what is disabled on every surface', () => {
    for (const surface of ['sunken', 'page', 'card', 'raised', 'overlay', 'field'])
      expect(contrast(color('text-disabled'), color(`surface-${surface}`)), surface).toBeGreaterThanOrEqual(3)
  })

  // A hue alone would not tell them apart for everybody.
  it('tells what deletes from the next step by lightness, whatever the accent', () => {
    for (const { name, primary } of accentPresets) {
      const own = palette(theme, primary)
      expect(contrast(own('danger-fill'), own('accent-fill')), name).toBeGreaterThanOrEqual(1.8)
    }
  })

  it('reads the words of each item colour on its fill', () => {
    for (const name of itemColors)
      expect(contrast(color(`item-${name}-text`), color(`item-${name}-fill`)), name).toBeGreaterThanOrEqual(
        4.5,
      )
  })

  // The last three are the edges of what a custom accent may be: greys of luminance 0.14 and 0.30, and pure red.
  it.each([...accentPresets.map((preset) => preset.primary), '#696969', '#959595', '#FF0000'])(
    'reads ink on the fill and words in the accent %s',
    (accent) => {
      const own = palette(theme, accent)
      for (const fill of ['accent-fill', 'accent-fill-hover', 'accent-fill-pressed'])
        expect(contrast(own('accent-ink'), own(fill)), fill).toBeGreaterThanOrEqual(4.5)
      for (const surface of ['sunken', 'page', 'card', 'raised', 'overlay'])
        expect(contrast(own('accent-text'), own(`surface-${surface}`)), surface).toBeGreaterThanOrEqual(4.5)
    },
  )
})

const pages = new URL('../../', import.meta.url)
/** By their paths from `src`. */
const sources = new Map(
  readdirSync(pages, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(css|tsx?)$/.test(file) && !file.includes('.test.'))
    .map((file) => [file, readFileSync(new URL(file, pages), 'utf8').replace(/\/\*[\s\S]*?\*\//g, '')]),
)

it('names no variable that nobody sets', () => {
  const isSet = /(?<=setProperty\(\s*')--[\w-]+|--[\w-]+(?=['"`\]]*\s*:)/g
  const known = new Set([...sources.values()].flatMap((text) => text.match(isSet) ?? []))
  const unknown = [...sources].flatMap(([file, text]) =>
    [...text.matchAll(/var\((--[\w-]+)\s*[,)]/g)].flatMap(([, name]) =>
      known.has(name!) ? [] : [`${file}: ${name}`],
    ),
  )
  expect(unknown).toEqual([])
})

it('names no class that its module lacks', () => {
  const unknown = [...sources].flatMap(([file, text]) =>
    [...text.matchAll(/^import (\w+) from '(.+\.module\.css)'/gm)].flatMap(([, styles, path]) => {
      const module = join(path!.startsWith('@/') ? '' : dirname(file), path!.replace('@/', ''))
      const known: readonly string[] = sources.get(module)!.match(/(?<=\.)[a-z][\w-]*/gi) ?? []
      const used = text.match(new RegExp(`(?<=\\b${styles}\\.)\\w+`, 'g')) ?? []
      return used.filter((name) => !known.includes(name)).map((name) => `${file}: ${styles}.${name}`)
    }),
  )
  expect(unknown).toEqual([])
})

// Its proportional 1 looks like a broken letter, and small sizes make it worse.
it('sets the number face only from 20 px and with tabular figures', () => {
  const rules = [...sources]
    .filter(([file]) => file.endsWith('.css'))
    .flatMap(([, text]) => text.match(/[^{}]+\{[^{}]*\}/g) ?? [])
    .filter((rule) => rule.includes('font-family: var(--font-number)'))
  const isLarge = (rule: string) => {
    const [, size = '', unit] = /font-size: ([\d.]+)(px|rem)/.exec(rule) ?? []
    return /--size-(section|title)/.test(rule) || Number(size) * (unit === 'rem' ? 16 : 1) >= 20
  }
  expect(rules.length).toBeGreaterThan(0)
  expect(rules.filter((rule) => !isLarge(rule) || !rule.includes('tabular-nums'))).toEqual([])
})
