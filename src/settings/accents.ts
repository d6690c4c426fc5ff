/** The accent colour of the application and the arithmetic that keeps a custom one readable. */

export type AccentPreset = {
  readonly id: string
  readonly name: string
  readonly vibe: string
  readonly primary: string
  readonly secondary: string
}

const emberForge: AccentPreset = {
  id: 'ember-forge',
  name: 'Pellmora Ember',
  vibe: 'The warm, glowing signature',
  primary: '#E0572F',
  secondary: '#F08A5D',
}

export const accentPresets: readonly AccentPreset[] = [
  emberForge,
  {
    id: 'pellmora',
    name: 'Pellmora Blue',
    vibe: 'The calm, focused original',
    primary: '#4988C4',
    secondary: '#569CD6',
  },
  {
    id: 'neon-rain',
    name: 'Neon Rain',
    vibe: 'A cyberpunk city after midnight rain',
    primary: '#D6336C',
    secondary: '#22B8CF',
  },
  {
    id: 'desert-spice',
    name: 'Desert Spice',
    vibe: 'Dunes, dust and a distant sun',
    primary: '#C27C2A',
    secondary: '#E0A458',
  },
  {
    id: 'emerald-court',
    name: 'Emerald Court',
    vibe: 'A quiet heist in a green-lit room',
    primary: '#2F9E6B',
    secondary: '#4CC38A',
  },
  {
    id: 'sakura-drift',
    name: 'Sakura Drift',
    vibe: 'Spring petals on a school-day breeze',
    primary: '#D9628F',
    secondary: '#F08CB0',
  },
  {
    id: 'midnight-orbit',
    name: 'Midnight Orbit',
    vibe: 'Starships, silence and violet space',
    primary: '#7C6CF0',
    secondary: '#A29BFE',
  },
  {
    id: 'deep-current',
    name: 'Deep Current',
    vibe: 'Teal water, far below the surface',
    primary: '#1C9AB0',
    secondary: '#4FC3D9',
  },
  {
    id: 'golden-hour',
    name: 'Golden Hour',
    vibe: 'Warm light just before sunset',
    primary: '#BC7F0E',
    secondary: '#E2AC3A',
  },
  {
    id: 'noir-ink',
    name: 'Noir Ink',
    vibe: 'Black-and-white detective rain',
    primary: '#7C8AA0',
    secondary: '#A0ACBF',
  },
]

export const defaultAccentId = emberForge.id
export const customAccentId = 'custom'
export const defaultCustomAccent = '#4988C4'

const accentById = (id: string): AccentPreset =>
  accentPresets.find((preset) => preset.id === id) ?? emberForge

export const isAccentId = (id: string | null): id is string =>
  id === customAccentId || accentPresets.some((preset) => preset.id === id)

export type Rgb = readonly [red: number, green: number, blue: number]

export const isHexColor = (text: unknown): text is string =>
  typeof text === 'string' && /^#[0-9a-f]{6}$/i.test(text)

export function hexToRgb(hex: string): Rgb {
  const value = Number.parseInt(hex.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

const rgbToHex = (channels: Rgb): string =>
  `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`

const linear = (channel: number): number => {
  const share = channel / 255
  return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
}

/** WCAG 2: 0 for black, 1 for white. */
export function relativeLuminance(hex: string): number {
  const [red, green, blue] = hexToRgb(hex)
  return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue)
}

const mix = (hex: string, target: number, share: number): string => {
  const towards = (channel: number) => channel + (target - channel) * share
  const [red, green, blue] = hexToRgb(hex)
  return rgbToHex([towards(red), towards(green), towards(blue)])
}

const lightenAccent = (hex: string): string => mix(hex, 255, 0.22)

const darkest = 0.14
const lightest = 0.3
const steps = 24

/** A custom accent must stand out on both themes, so it is mixed with black or white until its luminance fits. */
export function clampAccentLuminance(color: string): { readonly hex: string; readonly adjusted: boolean } {
  if (!isHexColor(color)) return { hex: emberForge.primary, adjusted: true }
  const luminance = relativeLuminance(color)
  if (luminance >= darkest && luminance <= lightest) return { hex: color.toUpperCase(), adjusted: false }
  const target = luminance > lightest ? 0 : 255
  let mixed = color
  for (let step = 1; step <= steps; step += 1) {
    mixed = mix(color, target, step * 0.04)
    const reached = relativeLuminance(mixed)
    if (reached >= darkest && reached <= lightest) break
  }
  return { hex: mixed.toUpperCase(), adjusted: true }
}

export type Accent = { readonly primary: string; readonly secondary: string; readonly rgb: Rgb }

export function resolveAccent(id: string, customColor: string): Accent {
  if (id !== customAccentId) {
    const { primary, secondary } = accentById(id)
    return { primary, secondary, rgb: hexToRgb(primary) }
  }
  const primary = clampAccentLuminance(customColor).hex
  return { primary, secondary: lightenAccent(primary), rgb: hexToRgb(primary) }
}

/** Black or white, whichever reads better on a swatch of this colour. Controls use `--accent-ink` instead. */
export function inkOn(hex: string): '#000000' | '#FFFFFF' {
  const luminance = relativeLuminance(hex)
  return (luminance + 0.05) / 0.05 >= 1.05 / (luminance + 0.05) ? '#000000' : '#FFFFFF'
}
