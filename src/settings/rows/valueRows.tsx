import type { ReactNode } from 'react'
import type { SelectOption } from '@/ui/controls/Select.tsx'
import { SettingNumber, SettingSegmented, SettingSelect, SettingSwitch, SettingTime } from './controls.tsx'
import type { Place } from './entryBlocks.tsx'
import type { SettingEntry } from './settingEntry.ts'

/** What a row that shows a single value adds to its words. */
type ValueRow = Pick<Required<SettingEntry>, 'control' | 'changed' | 'reset'>

const rowOf = (
  { changed, reset }: Pick<Place<unknown>, 'changed' | 'reset'>,
  control: ReactNode,
): ValueRow => ({
  control,
  changed,
  reset,
})

export const switchRow = (place: Place<boolean>, label: string, disabled = false): ValueRow =>
  rowOf(
    place,
    <SettingSwitch label={label} checked={place.value} disabled={disabled} onChange={place.write} />,
  )

/** All choices side by side. */
export const choiceRow = <T extends string | number>(
  place: Place<T>,
  label: string,
  options: readonly { readonly value: T; readonly label: string }[],
  disabled = false,
): ValueRow =>
  rowOf(
    place,
    <SettingSegmented
      label={label}
      value={place.value}
      options={options}
      disabled={disabled}
      onChange={place.write}
    />,
  )

/** A list that unfolds, of numbers. */
export const listRow = (
  place: Place<number>,
  label: string,
  options: readonly SelectOption[],
  disabled = false,
): ValueRow =>
  rowOf(
    place,
    <SettingSelect
      label={label}
      value={place.value}
      options={options}
      disabled={disabled}
      onChange={(value) => place.write(Number(value))}
    />,
  )

export const timeRow = (place: Place<string>, label: string, disabled = false): ValueRow =>
  rowOf(place, <SettingTime label={label} value={place.value} disabled={disabled} onChange={place.write} />)

export const minutesRow = (place: Place<number>, label: string, min: number, max: number): ValueRow =>
  rowOf(
    place,
    <SettingNumber
      label={label}
      min={min}
      max={max}
      suffix="minutes"
      value={place.value}
      onChange={place.write}
    />,
  )
