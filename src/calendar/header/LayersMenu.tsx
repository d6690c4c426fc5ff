/*
 * A quiet button that opens a small dialog for choosing which calendar layers are shown and when
 * the working day starts and ends. Both are read straight from the settings, and each change is
 * written back at once through one helper, so there is no draft and no save step. The popover hook
 * holds the open state and the refs of the holder and the button.
 */
import { hhmmToMinutes } from '@/dates/dates.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import type { AppSettings } from '@/settings/settings.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Layers } from '@/ui/icons/icons.tsx'
import { usePopover } from '@/ui/menus/usePopover.ts'
import { DateTimePicker } from '@/ui/pickers/index.tsx'
import { calendarLayers } from '../calendarView.ts'
import styles from './LayersMenu.module.css'

/** What the grids show, and the hours that count as work. */
export function LayersMenu({ labelClass }: { readonly labelClass: string | undefined }) {
  const { settings, updateSettings } = useSettings()
  const { open, setOpen, ref, triggerRef } = usePopover()
  // `layers` may be missing altogether, and a layer without an entry counts as shown: only a
  // stored `false` clears its box.
  const { layers, workStart, workEnd } = settings.calendar
  // Merges the given fields over the settings handed to the updater, not over those of this
  // render, so two quick changes to different fields both survive. The merge is one level deep:
  // replacing `layers` drops what is not passed, which is why the checkbox spreads the old layers
  // first.
  const change = (fields: Partial<AppSettings['calendar']>) =>
    updateSettings((current) => ({ calendar: { ...current.calendar, ...fields } }))

  return (
    <div ref={ref} className={styles.holder}>
      <Button
        ref={triggerRef}
        icon={Layers}
        variant="quiet"
        aria-expanded={open}
        aria-haspopup="dialog"
        onClick={() => setOpen(!open)}
        title="Show"
      >
        <span className={labelClass}>Show</span>
      </Button>
      {open && (
        <div
          role="dialog"
          aria-label="Show on calendar"
          className={styles.menu}
          onPointerLeave={(event) => {
            // The hours are picked beside the menu.
            if (!event.currentTarget.querySelector('[aria-expanded=true]')) setOpen(false)
          }}
        >
          <h3 className="caption">Show on calendar</h3>
          {calendarLayers.map(({ id, label }) => (
            <Checkbox
              key={id}
              className={styles.layer}
              checked={layers?.[id] !== false}
              onChange={(on) => change({ layers: { ...layers, [id]: on } })}
            >
              {label}
            </Checkbox>
          ))}
          <h3 className="caption">Working hours</h3>
          <div className={`row hint ${styles.hours}`}>
            <DateTimePicker
              mode="time"
              size="sm"
              ariaLabel="Work starts"
              typedNear={hhmmToMinutes(workStart)}
              value={workStart}
              onChange={(value) => change({ workStart: value })}
            />
            to
            <DateTimePicker
              mode="time"
              size="sm"
              ariaLabel="Work ends"
              typedNear={hhmmToMinutes(workEnd)}
              value={workEnd}
              onChange={(value) => change({ workEnd: value })}
            />
          </div>
          <p className="caption">Load bars and Find a time use these hours.</p>
        </div>
      )}
    </div>
  )
}
