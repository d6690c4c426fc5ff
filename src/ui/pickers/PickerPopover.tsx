import { isSameDay, startOfMonth } from 'date-fns'
import { type RefObject, type SyntheticEvent, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { atMinutes, minutesOfDay } from '@/dates/dates.ts'
import { Button } from '../controls/Button.tsx'
import { Chip, ChipRow } from '../controls/Chip.tsx'
import { classes } from '../page/classes.ts'
import { focusableIn, keepTabInside } from '../dialogs/focusable.ts'
import { useEscape } from '../dialogs/useEscape.ts'
import { DayGrid } from './DayGrid.tsx'
import styles from './PickerPopover.module.css'
import {
  defaultMinutes,
  isShortcutOn,
  type PickerMode,
  pickerShortcuts,
  timeChoices,
  valueText,
} from './pickerValue.ts'
import { TimeChoices } from './TimeChoices.tsx'
import { parseTypedTime } from './typedTime.ts'
import { usePickerPlace } from './usePickerPlace.ts'

type PickerPopoverProps = {
  readonly value: Date | null
  readonly mode: PickerMode
  readonly label: string
  readonly trigger: RefObject<HTMLElement | null>
  readonly onPick: (date: Date | null) => void
  readonly onClose: (returnFocus: boolean) => void
}

const focusDelayMs = 30
const sheetWidth = 639

/** React hands events of the popover on to the dialog or card around the trigger, which must not react to them. */
const keepInside = (event: SyntheticEvent) => event.stopPropagation()

function summaryOf(value: Date | null, mode: PickerMode): string {
  if (mode !== 'datetime') return value ? valueText(value, mode) : ''
  return value ? `Due ${valueText(value, mode)}` : 'No due date'
}

export function PickerPopover({ value, mode, label, trigger, onPick, onClose }: PickerPopoverProps) {
  const popover = useRef<HTMLDivElement>(null)
  const [shown, setShown] = useState(() => (value && mode !== 'time' ? value : new Date()))
  const [times] = useState(() => timeChoices(value, mode))
  const [typed, setTyped] = useState('')
  const [isSheet] = useState(() => window.innerWidth <= sheetWidth)
  const { style, centred } = usePickerPlace(popover, trigger, !isSheet, startOfMonth(shown).getTime())

  const pickTime = (minutes: number) => onPick(atMinutes(value ?? new Date(), minutes))
  const applyTyped = () => {
    const minutes = parseTypedTime(typed)
    if (minutes === null) return
    pickTime(minutes)
    setTyped('')
  }
  const pickDay = (day: Date) => {
    setShown(day)
    onPick(atMinutes(day, value ? minutesOfDay(value) : defaultMinutes))
  }

  useEscape(true, () => onClose(true))

  useEffect(() => {
    const timer = setTimeout(() => {
      const box = popover.current
      if (!box) return
      const target =
        box.querySelector<HTMLElement>('[data-day][tabindex="0"]') ??
        box.querySelector<HTMLElement>('[aria-pressed="true"]') ??
        focusableIn(box)[0]
      target?.focus({ preventScroll: true })
    }, focusDelayMs)
    return () => clearTimeout(timer)
  }, [])

  const leave = useRef(() => {})
  useEffect(() => {
    leave.current = () => {
      applyTyped()
      onClose(false)
    }
  })
  useEffect(() => {
    const onPress = ({ target }: MouseEvent) => {
      const inside = [popover.current, trigger.current].some((element) => element?.contains(target as Node))
      if (!inside) leave.current()
    }
    document.addEventListener('mousedown', onPress, true)
    return () => document.removeEventListener('mousedown', onPress, true)
  }, [trigger])

  return createPortal(
    <div
      className={classes(styles.layer, (isSheet || centred) && styles.backdrop)}
      onMouseDown={keepInside}
      onPointerDown={keepInside}
      onClick={keepInside}
      onKeyDown={keepInside}
    >
      <div
        ref={popover}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        className={classes(styles.popover, isSheet && styles.sheet)}
        data-mode={mode}
        style={style}
        onKeyDown={(event) => keepTabInside(event, event.currentTarget)}
      >
        {mode !== 'time' && (
          <ChipRow className={styles.shortcuts}>
            {pickerShortcuts().map((shortcut) => (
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
            {mode === 'datetime' && (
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
              typed={typed}
              onType={setTyped}
              onTyped={applyTyped}
            />
          )}
        </div>
        <footer className={styles.footer}>
          <span className={styles.summary}>{summaryOf(value, mode)}</span>
          {mode === 'datetime' && (
            <Button
              size="sm"
              variant="quiet"
              onClick={() => {
                onPick(null)
                onClose(true)
              }}
            >
              Clear
            </Button>
          )}
          <Button
            size="sm"
            onClick={() => {
              applyTyped()
              onClose(true)
            }}
          >
            Done
          </Button>
        </footer>
      </div>
    </div>,
    document.body,
  )
}
