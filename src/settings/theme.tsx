import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react'
import { syncedStore } from '@/platform/index.ts'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import {
  customAccentId,
  defaultAccentId,
  defaultCustomAccent,
  isAccentId,
  isHexColor,
  resolveAccent,
} from './accents.ts'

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

const ThemeContext = createContext<ThemeValue | null>(null)

export function useTheme(): ThemeValue {
  const value = useContext(ThemeContext)
  if (!value) throw new Error('useTheme needs a ThemeProvider around it')
  return value
}

const readTheme = (): string => syncedStore.getRaw('theme') ?? 'dark'
const readAccent = (): string => {
  const stored = syncedStore.getRaw('accent')
  return isAccentId(stored) ? stored : defaultAccentId
}
const readCustomAccent = (): string => {
  const stored = syncedStore.getRaw('accent_custom')
  return isHexColor(stored) ? stored : defaultCustomAccent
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
  const [theme, setTheme] = useState(readTheme)
  const [accent, setAccent] = useState(readAccent)
  const [customAccent, setCustomAccent] = useState(readCustomAccent)
  const prefersLight = useMediaQuery('(prefers-color-scheme: light)')
  const resolvedTheme = theme === 'system' ? (prefersLight ? 'light' : 'dark') : theme

  useEffect(() => {
    const follow = (key: string, read: () => void) =>
      syncedStore.subscribe(key, ({ remote }) => remote && read())
    const stops = [
      follow('theme', () => setTheme(readTheme)),
      follow('accent', () => setAccent(readAccent)),
      follow('accent_custom', () => setCustomAccent(readCustomAccent)),
    ]
    return () => stops.forEach((stop) => stop())
  }, [])

  useEffect(() => {
    document.documentElement.dataset.theme = resolvedTheme
  }, [resolvedTheme])
  useEffect(() => paintAccent(accent, customAccent), [accent, customAccent])

  const value = useMemo<ThemeValue>(
    () => ({
      theme,
      resolvedTheme,
      accent,
      customAccent,
      setTheme(next) {
        setTheme(next)
        syncedStore.setRaw('theme', next)
      },
      setAccent(id, customColor) {
        if (id === customAccentId && isHexColor(customColor)) {
          setCustomAccent(customColor)
          syncedStore.setRaw('accent_custom', customColor)
        }
        setAccent(id)
        syncedStore.setRaw('accent', id)
      },
    }),
    [theme, resolvedTheme, accent, customAccent],
  )

  return <ThemeContext.Provider value={value}>{children}</ThemeContext.Provider>
}
