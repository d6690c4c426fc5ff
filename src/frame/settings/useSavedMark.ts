import { useCallback, useEffect, useRef, useState } from 'react'
import { settingsValue } from '@/settings/settings.ts'
import { lookValues } from '@/settings/theme.tsx'

/** Rows carry their id in `data-setting`. */
const rowOf = (target: EventTarget | null): string | undefined =>
  target instanceof Element ? target.closest<HTMLElement>('[data-setting]')?.dataset.setting : undefined

const touchLastsMs = 2500
const markLastsMs = 1500

/** The id of the row that shows "Saved": the one touched last, whenever something is stored soon after the touch. */
export function useSavedMark() {
  const [marked, setMarked] = useState<string | null>(null)
  const touched = useRef({ id: '', at: 0 })

  const touch = useCallback((id: string) => {
    touched.current = { id, at: Date.now() }
  }, [])

  useEffect(() => {
    const onTouch = ({ target }: Event) => {
      const id = rowOf(target)
      if (id) touch(id)
    }
    // On the window, because a recorder of keys lets nobody behind it hear them.
    const events = ['pointerdown', 'keydown', 'focusin'] as const
    events.forEach((name) => window.addEventListener(name, onTouch, true))
    return () => {
      events.forEach((name) => window.removeEventListener(name, onTouch, true))
    }
  }, [touch])

  useEffect(() => {
    let timer: number | undefined
    const onStored = () => {
      const { id, at } = touched.current
      if (!id || Date.now() - at > touchLastsMs) return
      setMarked(id)
      window.clearTimeout(timer)
      timer = window.setTimeout(() => setMarked(null), markLastsMs)
    }
    const stops = [settingsValue, ...lookValues].map((value) => value.subscribe(onStored))
    return () => {
      stops.forEach((stop) => stop())
      window.clearTimeout(timer)
    }
  }, [])

  return { marked, touch }
}
