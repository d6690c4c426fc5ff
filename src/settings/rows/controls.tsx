import type { ReactNode } from 'react'
import { hhmmToMinutes } from '@/dates/dates.ts'
import { playCue } from '@/sound/cues.ts'
import { Chip, ChipRow } from '@/ui/controls/Chip.tsx'
import { NumberInput } from '@/ui/controls/NumberInput.tsx'
import { Select, type SelectOption } from '@/ui/controls/Select.tsx'
import { Check, Plus } from '@/ui/icons/icons.tsx'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { Segmented, type SegmentedProps } from '@/ui/controls/Segmented.tsx'
import { Switch, type SwitchProps } from '@/ui/controls/Switch.tsx'
import styles from './controls.module.css'

/** The small controls of the settings rows. None of them keeps a setting: the row decides what is written. */

export function SettingSwitch({ onChange, ...rest }: Omit<SwitchProps, 'busy' | 'className'>) {
  return (
    <Switch
      {...rest}
      onChange={(on) => {
        // Before the change: the cue that says "Sounds off" is still one of the sounds.
        playCue('click')
        onChange(on)
      }}
    />
  )
}

export function SettingSegmented<T extends string | number>(
  props: Pick<SegmentedProps<T>, 'value' | 'options' | 'onChange' | 'label' | 'disabled'>,
) {
  return <Segmented {...props} size="sm" />
}

type SettingSelectProps = {
  readonly value: string | number
  readonly options: readonly SelectOption[]
  /** The value as text; a row that keeps numbers converts it. */
  readonly onChange: (value: string) => void
  readonly label: string
  readonly disabled?: boolean | undefined
}

export function SettingSelect({ label, ...rest }: SettingSelectProps) {
  return <Select {...rest} size="sm" aria-label={label} className={styles.select} />
}

type SettingNumberProps = {
  readonly value: number
  readonly min?: number
  readonly max?: number
  readonly step?: number
  readonly suffix?: string
  readonly onChange: (value: number) => void
  readonly label: string
}

export function SettingNumber({ label, suffix, ...rest }: SettingNumberProps) {
  return (
    <span className={`inline hint ${styles.withSuffix}`}>
      <NumberInput {...rest} size="sm" aria-label={label} className={styles.number} />
      {suffix}
    </span>
  )
}

type SettingTimeProps = {
  /** "07:00" */
  readonly value: string
  readonly onChange: (value: string) => void
  readonly label: string
  readonly disabled?: boolean | undefined
}

/** "10:30", typed over a bedtime of 11 pm, is half an hour earlier. */
export const SettingTime = ({ label, ...rest }: SettingTimeProps) => (
  <DateTimePicker
    {...rest}
    mode="time"
    size="sm"
    ariaLabel={label}
    typedNear={hhmmToMinutes(rest.value)}
    className={styles.time}
  />
)

type SettingChipsProps<K extends string> = {
  readonly items: readonly { readonly key: K; readonly label: string }[]
  /** A missing value counts as on. */
  readonly values: Readonly<Partial<Record<K, boolean>>>
  readonly onToggle: (key: K, on: boolean) => void
}

export function SettingChips<K extends string>({ items, values, onToggle }: SettingChipsProps<K>) {
  return (
    <ChipRow className={styles.chips}>
      {items.map(({ key, label }) => (
        <Chip
          key={key}
          selected={values[key] !== false}
          icon={values[key] !== false ? Check : Plus}
          className={styles.chip}
          onClick={() => onToggle(key, values[key] === false)}
        >
          {label}
        </Chip>
      ))}
    </ChipRow>
  )
}

/** Checkboxes side by side. */
export const SettingTicks = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.ticks}>{children}</div>
)

export function SavedTick() {
  return (
    <span role="status" className={`inline ${styles.saved}`}>
      <Check size={14} />
      Saved
    </span>
  )
}
