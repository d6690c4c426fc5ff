import { isSameDay } from 'date-fns'
import { type RefObject, useRef, useState } from 'react'
import { atMinutes, minutesOfDay } from '@/dates/dates.ts'
import { Button } from '../controls/Button.tsx'
import { Chip, ChipRow } from '../controls/Chip.tsx'
import { focusableIn } from '../dialogs/focusable.ts'
import { fieldRule } from '../menus/placement.ts'
import { Popover } from '../menus/Popover.tsx'
import { toastSink } from '../toasts/toastSink.ts'
import { DayGrid } from './DayGrid.tsx'
import styles from './PickerPopover.module.css'
import {
  type DayRange,
  defaultMinutes,
  isInRange,
  isShortcutOn,
  type PickerMode,
  pickerShortcuts,
  timeChoices,
  valueText,
} from './pickerValue.ts'
import { TimeChoices } from './TimeChoices.tsx'
import { parseTypedTime } from './typedTime.ts'

type PickerPopoverProps = {
  readonly value: Date | null
  readonly mode: PickerMode
  readonly optional: boolean
  readonly range: DayRange
  readonly label: string
  readonly typedNear: number | undefined
  readonly trigger: RefObject<HTMLElement | null>
  readonly onPick: (date: Date | null) => void
  readonly onClose: () => void
}

const firstFocus = (box: HTMLElement) =>
  box.querySelector<HTMLElement>('[data-day][tabindex="0"]') ??
  box.querySelector<HTMLElement>('[aria-pressed="true"]') ??
  focusableIn(box)[0]

function summaryOf(value: Date | null, mode: PickerMode): string {
  if (mode !== 'datetime') return value ? valueText(value, mode) : ''
  return value ? `Due ${valueText(value, mode)}` : 'No due date'
}

export function PickerPopover(props: PickerPopoverProps) {
  const { value, mode, optional, range, label, typedNear, trigger, onPick, onClose } = props
  const [shown, setShown] = useState(() => (value && mode !== 'time' ? value : new Date()))
  const [times] = useState(() => timeChoices(value, mode))
  const [typed, setTyped] = useState('')
  const [isRefused, setRefused] = useState(false)
  const typedField = useRef<HTMLInputElement>(null)
  const shortcuts = pickerShortcuts().filter(({ date }) => isInRange(date, range))

  const type = (text: string) => {
    setTyped(text)
    setRefused(false)
  }
  const pickTime = (minutes: number) => {
    onPick(atMinutes(value ?? new Date(), minutes))
    type('')
  }
  /** Answers whether nothing is left that was typed and means no time. */
  const applyTyped = (): boolean => {
    const minutes = parseTypedTime(typed, undefined, typedNear)
    if (minutes !== null) pickTime(minutes)
    return minutes !== null || typed.trim() === ''
  }
  const pickDay = (day: Date) => {
    setShown(day)
    onPick(atMinutes(day, value ? minutesOfDay(value) : defaultMinutes))
  }

  const finish = () => {
    if (applyTyped()) return onClose()
    setRefused(true)
    typedField.current?.focus()
    typedField.current?.select()
  }
  /** A typed time counts, however the user leaves. */
  const leave = () => {
    if (!applyTyped()) toastSink()?.('What you typed was not a time, so it was left out.')
    onClose()
  }

  return (
    <Popover
      role="dialog"
      aria-label={label}
      anchor={trigger}
      rule={fieldRule}
      sheet
      firstFocus={firstFocus}
      className={`column ${styles.popover}`}
      data-mode={mode}
      onClose={leave}
      onKeyDown={(event) => event.stopPropagation()}
    >
      {mode !== 'time' && (
        <ChipRow className={styles.shortcuts}>
          {shortcuts.map((shortcut) => (
            <Chip
              key={shortcut.label}
              selected={isShortcutOn(shortcut, value, mode)}
              onClick={() => {
                setShown(shortcut.date)
                onPick(shortcut.date)
              }}
            >
              {shortcut.label}
            </Chip>
          ))}
          {optional && (
            <Chip selected={!value} onClick={() => onPick(null)}>
              No date
            </Chip>
          )}
        </ChipRow>
      )}
      <div className={styles.columns}>
        {mode !== 'time' && (
          <DayGrid
            shown={shown}
            range={range}
            onShow={setShown}
            isSelected={(day) => value !== null && isSameDay(day, value)}
            onPick={pickDay}
          />
        )}
        {mode !== 'date' && (
          <TimeChoices
            times={times}
            value={value ? minutesOfDay(value) : null}
            withNoTime={mode === 'datetime'}
            onPick={pickTime}
            typedField={typedField}
            typed={typed}
            onType={type}
            isRefused={isRefused}
            onTyped={applyTyped}
            onEnter={() => setRefused(!applyTyped())}
          />
        )}
      </div>
      <footer className={`row ${styles.footer}`}>
        <span className="hint grow">{summaryOf(value, mode)}</span>
        {optional && (
          <Button
            size="sm"
            variant="quiet"
            onClick={() => {
              onPick(null)
              onClose()
            }}
          >
            Clear
          </Button>
        )}
        <Button size="sm" onClick={finish}>
          Done
        </Button>
      </footer>
    </Popover>
  )
}
