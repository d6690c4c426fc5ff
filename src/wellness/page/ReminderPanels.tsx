/*
 * Draws the two reminder cards of the wellness page, one for breaks and one for wind-down,
 * straight from the shared settings. Every value shown comes from a field made by `wellnessField`,
 * and the same field's `write` stores a change, so nothing here keeps a copy of its own. The
 * switch of a card decides whether its finer choices are drawn. The evening routine button stands
 * outside that condition and works with wind-down off, too.
 */
import type { ReactNode } from 'react'
import { entryBlocks } from '@/settings/rows/entryBlocks.tsx'
import { choiceRow, listRow, timeRow } from '@/settings/rows/valueRows.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Switch } from '@/ui/controls/Switch.tsx'
import { Coffee, Moon, type IconComponent } from '@/ui/icons/icons.tsx'
import { windDownStart } from '../reminders/windDown.ts'
import styles from './ReminderPanels.module.css'

/**
 * The number is what a choice stands for and the label is built from it, so 20 becomes `{ value:
 * 20, label: '20 min' }`.
 */
const breakChoices = [20, 30, 50, 90].map((value) => ({ value, label: `${value} min` }))
const leadChoices = [30, 45, 60, 90].map((minutes) => ({
  value: minutes,
  label: `${minutes} min before`,
}))

type PanelProps = {
  readonly icon: IconComponent
  readonly title: string
  readonly text: string
  readonly isOn: boolean
  readonly onSwitch: (on: boolean) => void
  readonly children: ReactNode
}

/**
 * The title serves three times: as the name of the section, as the heading and as the label of the
 * switch. `children` are drawn whether the panel is on or off, so the caller has to leave out what
 * should vanish.
 */
function Panel({ icon: Icon, title, text, isOn, onSwitch, children }: PanelProps) {
  return (
    <Card as="section" padding="lg" aria-label={title} className={`column ${styles.panel}`}>
      <header className="row">
        <Icon size={18} />
        <h2>{title}</h2>
        <Switch label={title} checked={isOn} onChange={onSwitch} />
      </header>
      <p>{text}</p>
      {children}
    </Card>
  )
}

/**
 * The visible label is hidden from screen readers. Callers hand the same words to the row builder
 * that makes the control, so change both together.
 */
function Choice({ label, children }: { readonly label: string; readonly children: ReactNode }) {
  return (
    <div className={`row ${styles.choice}`}>
      <span aria-hidden>{label}</span>
      {children}
    </div>
  )
}

/** The two reminders, set where they are felt; the settings page has the same rows. */
export function ReminderPanels({ onEveningRoutine }: { readonly onEveningRoutine: () => void }) {
  const { settings, updateSettings } = useSettings()
  // Built anew on each render from the current settings, so the fields below show a change as soon
  // as the provider passes it on.
  const { wellnessField } = entryBlocks({ settings, updateSettings })
  const breaks = wellnessField('breaks', 'enabled')
  const windDown = wellnessField('windDown', 'enabled')
  // Bedtime and lead time are looked up here because each is needed twice: by its own control and
  // by the hint that works out the start. The minutes between breaks have a single use and are
  // looked up there.
  const bedtime = wellnessField('windDown', 'bedtime')
  const leadMin = wellnessField('windDown', 'leadMin')
  return (
    <div className={styles.panels}>
      <Panel
        icon={Coffee}
        title="Break reminders"
        text="Eyes, stretch, water or a short walk. Never during a focus session."
        isOn={breaks.value}
        onSwitch={breaks.write}
      >
        {breaks.value && (
          <>
            <Choice label="Remind me after">
              {choiceRow(wellnessField('breaks', 'everyMin'), 'Remind me after', breakChoices).control}
            </Choice>
            <p className="hint">
              Counts time you&apos;re active in Pellmora. Five minutes away counts as a break.
            </p>
          </>
        )}
      </Panel>
      <Panel
        icon={Moon}
        title="Wind-down"
        text="Before bed the app turns warm and quiet, and offers a short evening routine."
        isOn={windDown.value}
        onSwitch={windDown.write}
      >
        {windDown.value ? (
          <>
            <Choice label="Bedtime">{timeRow(bedtime, 'Bedtime').control}</Choice>
            <Choice label="Start">{listRow(leadMin, 'Start', leadChoices).control}</Choice>
            <p className="hint">
              Starts at {windDownStart({ bedtime: bedtime.value, leadMin: leadMin.value })}, ends at 06:00.
            </p>
          </>
        ) : (
          <p className="hint">Off. Turn it on when you want help ending the day.</p>
        )}
        <Button icon={Moon} className={styles.routine} onClick={onEveningRoutine}>
          Evening routine now
        </Button>
      </Panel>
    </div>
  )
}
