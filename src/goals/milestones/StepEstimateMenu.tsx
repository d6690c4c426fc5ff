/*
 * Lets the user set how long a step will take, from presets or as a typed number of minutes. One
 * flag switches between the menu and an inline number field, which takes the menu's place until it
 * closes. Both ways end in `onChange` with whole minutes.
 */
import { useState } from 'react'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import { estimateLabels, formatEstimate } from '@/ui/pickers/index.tsx'
import { InlineField } from '../InlineField.tsx'
import styles from './StepRow.module.css'

/**
 * A full day: 24 times 60 minutes.
 */
const mostMinutes = 1440

type StepEstimateMenuProps = {
  /** 0 for none. */
  readonly value: number
  readonly onChange: (minutes: number) => Promise<boolean>
}

export function StepEstimateMenu({ value, onChange }: StepEstimateMenuProps) {
  const [isTyping, setIsTyping] = useState(false)
  const face = formatEstimate(value) || 'Est.'
  // A value outside the presets ticks the "Custom" entry instead and is shown in its label.
  const isPreset = estimateLabels.some((preset) => preset.value === value)

  if (isTyping)
    return (
      <InlineField
        type="number"
        className={styles.minutes}
        aria-label="Estimated minutes"
        placeholder="min"
        min={5}
        max={mostMinutes}
        step={5}
        value={value > 0 ? String(value) : ''}
        onSave={(text) => {
          // Text that is no number counts as 0. "90.6" becomes 91, and "2000" is held to 1440.
          const minutes = Math.min(mostMinutes, Math.round(Number(text) || 0))
          // Empty, zero or negative input calls nothing and leaves the old estimate. "Not sure" is
          // the entry that clears it.
          return minutes > 0 ? onChange(minutes) : undefined
        }}
        onClose={() => setIsTyping(false)}
      />
    )

  return (
    <span title="How long will this take?">
      <ActionMenu
        align="left"
        label={`Estimate: how long will this take? ${face}`}
        triggerClassName={styles.fact}
        triggerIcon={<span data-set={value > 0 || undefined}>{face}</span>}
        items={[
          ...estimateLabels.map((preset) => ({
            label: preset.label,
            checked: preset.value === value,
            onSelect: () => void onChange(preset.value),
          })),
          {
            label: value > 0 && !isPreset ? `Custom (${face})...` : 'Custom...',
            checked: value > 0 && !isPreset,
            onSelect: () => setIsTyping(true),
          },
          'divider',
          { label: 'Not sure', checked: value === 0, onSelect: () => void onChange(0) },
        ]}
      />
    </span>
  )
}
