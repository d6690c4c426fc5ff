import { useLayoutEffect, useRef, useState } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { dashboardSections, moveSection, normalizeSectionOrder, type SectionId } from '../dayCycle.ts'

type Moved = { readonly id: SectionId; readonly step: -1 | 1 }

/** Which cards the page shows, in which order, and how the user changes that. */
export function useArrangement() {
  const { settings, updateSettings } = useSettings()
  const [isArranging, setArranging] = useState(false)
  const { dashboardWidgets: widgets } = settings
  const order = normalizeSectionOrder(settings.dashboardOrder)
  const isHidden = (id: SectionId | 'dayStrip') => widgets[id] === false

  const moved = useRef<Moved | null>(null)
  // A card that changes its column is drawn anew, and the pressed button with it.
  useLayoutEffect(() => {
    if (!moved.current) return
    const { id, step } = moved.current
    moved.current = null
    const tools = [step, -step].map((tool) =>
      document.querySelector<HTMLButtonElement>(`[data-card="${id}"] [data-tool="${tool}"]`),
    )
    tools.find((tool) => tool && !tool.disabled)?.focus()
  }, [settings.dashboardOrder])

  const toggle = (id: SectionId | 'dayStrip') =>
    updateSettings((current) => ({
      dashboardWidgets: { ...current.dashboardWidgets, [id]: current.dashboardWidgets[id] === false },
    }))
  return {
    isArranging,
    setArranging,
    isHidden,
    toggle,
    sections: order
      .filter((id) => isArranging || !isHidden(id))
      .map((id) => dashboardSections.find((section) => section.id === id)!),
    move(id: SectionId, step: -1 | 1) {
      moved.current = { id, step }
      updateSettings({ dashboardOrder: moveSection(order, id, step) })
    },
  }
}

export type Arrangement = ReturnType<typeof useArrangement>
