import { useState } from 'react'
import { Button, IconButton } from '../controls/Button.tsx'
import { Card, Section } from '../controls/Card.tsx'
import { Chip, ChipRow } from '../controls/Chip.tsx'
import { EmptyState } from '../controls/EmptyState.tsx'
import { Checkbox } from '../controls/Checkbox.tsx'
import { Field } from '../controls/Field.tsx'
import { NumberInput } from '../controls/NumberInput.tsx'
import { Select } from '../controls/Select.tsx'
import { Slider } from '../controls/Slider.tsx'
import { TextArea, TextInput } from '../controls/TextInput.tsx'
import {
  Bell,
  Calendar,
  Clock,
  Flag,
  Kanban,
  LayoutGrid,
  List,
  Moon,
  Pencil,
  Plus,
  Search,
  Sprout,
  Trash2,
} from '../icons/icons.tsx'
import { itemColors } from '../theme/itemColors.ts'
import { Kbd } from '../controls/Kbd.tsx'
import { Pill } from '../controls/Pill.tsx'
import { ProgressBar, ProgressRing, Spinner } from '../controls/Progress.tsx'
import { Segmented } from '../controls/Segmented.tsx'
import { Switch } from '../controls/Switch.tsx'
import styles from './Gallery.module.css'

const variants = ['primary', 'secondary', 'soft', 'quiet', 'danger'] as const

function Buttons() {
  return (
    <Section title="Buttons" description="One primary button a view; everything else steps back.">
      <Card className={styles.stack}>
        {(['lg', 'md', 'sm'] as const).map((size) => (
          <div key={size} className={styles.row}>
            {variants.map((variant) => (
              <Button
                key={variant}
                variant={variant}
                size={size}
                icon={variant === 'primary' ? Plus : undefined}
              >
                {
                  {
                    primary: 'New task',
                    secondary: 'Edit',
                    soft: 'Move',
                    quiet: 'Not now',
                    danger: 'Delete',
                  }[variant]
                }
              </Button>
            ))}
            <IconButton label="Search" icon={Search} size={size} keys={['Ctrl', 'K']} />
            <IconButton label="Board" icon={Kanban} size={size} variant="secondary" />
          </div>
        ))}
        <div className={styles.row}>
          {variants.map((variant) => (
            <Button key={variant} variant={variant} disabled>
              Disabled
            </Button>
          ))}
          {variants.map((variant) => (
            <Button key={variant} variant={variant} busy>
              Saving
            </Button>
          ))}
        </div>
      </Card>
    </Section>
  )
}

function Choices() {
  const [view, setView] = useState('board')
  const [chips, setChips] = useState<readonly string[]>(['Work'])
  const [on, setOn] = useState(true)
  const [done, setDone] = useState(true)
  const [volume, setVolume] = useState(40)
  const toggle = (chip: string) =>
    setChips((list) => (list.includes(chip) ? list.filter((entry) => entry !== chip) : [...list, chip]))
  return (
    <Section title="Choices">
      <Card className={styles.stack}>
        <div className={styles.row}>
          <Segmented
            label="View"
            value={view}
            onChange={setView}
            options={[
              { value: 'board', label: 'Board', icon: Kanban },
              { value: 'cards', label: 'Cards', icon: LayoutGrid },
              { value: 'list', label: 'List', icon: List },
            ]}
          />
          <Segmented
            label="View as icons"
            value={view}
            onChange={setView}
            iconsOnly
            size="sm"
            options={[
              { value: 'board', label: 'Board', icon: Kanban },
              { value: 'cards', label: 'Cards', icon: LayoutGrid },
            ]}
          />
        </div>
        <ChipRow label="Categories">
          {['Work', 'Home', 'Learning'].map((chip) => (
            <Chip key={chip} selected={chips.includes(chip)} onClick={() => toggle(chip)}>
              {chip}
            </Chip>
          ))}
          <Chip hue="teal" selected={chips.includes('Garden')} onClick={() => toggle('Garden')}>
            Garden
          </Chip>
          <Chip icon={Calendar} onRemove={() => undefined}>
            Tomorrow
          </Chip>
          <Chip selected={false} disabled>
            Closed
          </Chip>
        </ChipRow>
        <div className={styles.settingRow}>
          <span>
            <b>Quiet evenings</b>
            <small>No notices after 21:00</small>
          </span>
          <Switch label="Quiet evenings" checked={on} onChange={setOn} />
        </div>
        <div className={styles.settingRow}>
          <b style={{ whiteSpace: 'nowrap' }}>Sound volume</b>
          <Slider label="Sound volume" value={volume} onChange={setVolume} valueText={`${volume} %`} />
        </div>
        <div className={styles.row}>
          <Checkbox checked={done} onChange={setDone}>
            Keep my streak
          </Checkbox>
          <Checkbox checked={!done} onChange={(next) => setDone(!next)}>
            Start fresh
          </Checkbox>
          <Checkbox checked disabled onChange={() => undefined}>
            Always on
          </Checkbox>
        </div>
      </Card>
    </Section>
  )
}

function Fields() {
  const [title, setTitle] = useState('')
  const [note, setNote] = useState('Slides are in the shared folder.')
  const [minutes, setMinutes] = useState(25)
  const [month, setMonth] = useState('week')
  return (
    <Section title="Fields">
      <Card className={styles.stack}>
        <Field label="Title" hint="Add a day and a time: “Call Ada tomorrow 4pm”.">
          <TextInput value={title} onChange={setTitle} placeholder="What needs doing?" />
        </Field>
        <Field label="Email" error="This address is missing its @.">
          <TextInput value="ada.example.org" onChange={() => undefined} />
        </Field>
        <Field label="Notes" optional>
          <TextArea value={note} onChange={setNote} rows={2} />
        </Field>
        <div className={styles.columns} style={{ gridTemplateColumns: '1fr 1fr' }}>
          <Field label="Length">
            <NumberInput value={minutes} onChange={setMinutes} min={5} max={180} suffix="min" />
          </Field>
          <Field label="Repeats">
            <Select
              value={month}
              onChange={setMonth}
              options={[
                { value: 'never', label: 'Never' },
                { value: 'week', label: 'Every week' },
              ]}
            />
          </Field>
        </div>
        <TextInput
          aria-label="Search"
          type="search"
          icon={Search}
          value=""
          onChange={() => undefined}
          placeholder="Search"
        />
      </Card>
    </Section>
  )
}

const sampleTasks = [
  { title: 'Write the opening of the talk', hue: 'coral', note: 'Today' },
  { title: 'Order seeds for the balcony before the shop closes for the holidays', hue: 'green', note: 'Fri' },
  { title: 'Pay the rent', hue: 'blue', note: '30 min' },
] as const

function Facts() {
  return (
    <Section title="Today" actions={<IconButton label="Edit" icon={Pencil} size="sm" />}>
      <Card className={styles.stack}>
        <div className={styles.row}>
          <span className={`name ${styles.clock}`}>24:58</span>
          <span className={styles.hand}>one thing at a time</span>
        </div>
        <ProgressBar label="Day" value={0.62} />
        <div>
          {sampleTasks.map((task) => (
            <div key={task.title} className={`row pressable ${styles.item}`}>
              <Checkbox label={task.title} checked={false} onChange={() => undefined} />
              <span>{task.title}</span>
              <Pill hue={task.hue}>{task.note}</Pill>
            </div>
          ))}
        </div>
        <div className={styles.row}>
          <ProgressRing label="Habits" value={3} max={4}>
            3/4
          </ProgressRing>
          <ProgressRing label="Goal" value={0.4} hue="violet">
            40
          </ProgressRing>
          <Pill icon={Clock}>45 min</Pill>
          <Pill tone="accent">Next</Pill>
          <Pill tone="success">Synced</Pill>
          <Pill tone="warning" icon={Flag}>
            Due soon
          </Pill>
          <Pill tone="danger">Overdue</Pill>
          <Kbd keys={['Ctrl', 'K']} />
          <Spinner label="Loading" />
        </div>
      </Card>
    </Section>
  )
}

export function ControlSheet() {
  return (
    <>
      <Buttons />
      <div className={styles.columns}>
        <Facts />
        <Choices />
      </div>
      <div className={styles.columns}>
        <Fields />
        <Section title="Cards and empty places">
          <Card>
            <EmptyState
              icon={Sprout}
              title="Habits you keep will grow here"
              text="Start with one that takes two minutes."
              action={
                <Button variant="primary" icon={Plus}>
                  Add a habit
                </Button>
              }
            />
          </Card>
          <Card tone="accent" className={styles.settingRow}>
            <b>Planning call at 15:00</b>
            <Pill icon={Bell}>in 20 min</Pill>
          </Card>
          <Card tone="sunken">
            <EmptyState compact icon={Moon} title="Nothing planned this evening" />
          </Card>
          <Card interactive className={styles.settingRow}>
            <b>A card that opens something</b>
            <Trash2 size={18} />
          </Card>
        </Section>
      </div>
      <div className={styles.swatches}>
        {itemColors.map((color) => (
          <div key={color} data-hue={color} className={`${styles.swatch} ${styles.hue}`}>
            <i />
            {color}
          </div>
        ))}
      </div>
    </>
  )
}
