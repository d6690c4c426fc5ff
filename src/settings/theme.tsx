import { useEffect, useMemo, type ReactNode } from 'react'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import {
  customAccentId,
  defaultAccentId,
  defaultCustomAccent,
  isAccentId,
  isHexColor,
  resolveAccent,
} from './accents.ts'

const lookValue = (key: string, fallback: string, isSound: (text: string) => boolean) =>
  storedValue<string>({
    key,
    fallback,
    parse: (text) => (typeof text === 'string' && isSound(text) ? text : undefined),
    plainText: true,
    follows: true,
  })
const themeValue = lookValue('theme', 'dark', () => true)
const accentValue = lookValue('accent', defaultAccentId, isAccentId)
const customAccentValue = lookValue('accent_custom', defaultCustomAccent, isHexColor)
export const lookValues = [themeValue, accentValue, customAccentValue]

export type ThemeValue = {
  /** "dark", "light" or "system". */
  readonly theme: string
  readonly setTheme: (theme: string) => void
  readonly resolvedTheme: string
  /** The id of a preset, or "custom". */
  readonly accent: string
  readonly setAccent: (id: string, customColor?: string) => void
  readonly customAccent: string
}

function setAccent(id: string, customColor?: string): void {
  if (id === customAccentId && isHexColor(customColor)) customAccentValue.set(customColor)
  accentValue.set(id)
}

export function useTheme(): ThemeValue {
  const [theme, setTheme] = useStored(themeValue)
  const [accent] = useStored(accentValue)
  const [customAccent] = useStored(customAccentValue)
  const prefersLight = useMediaQuery('(prefers-color-scheme: light)')
  const resolvedTheme = theme === 'system' ? (prefersLight ? 'light' : 'dark') : theme
  return useMemo(
    () => ({ theme, setTheme, resolvedTheme, accent, setAccent, customAccent }),
    [theme, setTheme, resolvedTheme, accent, customAccent],
  )
}

/** Every screen reads the theme from the root element: two attributes and four colour variables. */
function paintAccent(accent: string, customColor: string): void {
  const { primary, secondary, rgb } = resolveAccent(accent, customColor)
  const root = document.documentElement
  root.dataset.accent = accent
  root.style.setProperty('--primary-color', primary)
  root.style.setProperty('--accent-color', primary)
  root.style.setProperty('--secondary-color', secondary)
  root.style.setProperty('--primary-rgb', rgb.join(', '))
}

export function ThemeProvider({ children }: { readonly children: ReactNode }) {
  const { resolvedTheme, accent, customAccent } = useTheme()
  useEffect(() => {
    document.documentElement.dataset.theme = resolvedTheme
  }, [resolvedTheme])
  useEffect(() => paintAccent(accent, customAccent), [accent, customAccent])
  return children
}
