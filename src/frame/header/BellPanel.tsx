import { differenceInMinutes, formatDistance } from 'date-fns'
import { useEffect, useId, useRef, type MouseEventHandler, type ReactNode } from 'react'
import { parseDateValue } from '@/dates/dates.ts'
import { CloudChoices, type CloudChoice } from '@/friends/CloudChoices.tsx'
import type { InboxItem } from '@/friends/groveStore.tsx'
import { IconButton } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Bell, BellOff, Clock, Settings, Sparkles, Trees, X, type IconComponent } from '@/ui/icons/icons.tsx'
import { useKeptRows } from '@/ui/page/useKeptRows.ts'
import { useNow } from '@/ui/page/useNow.ts'
import type { DueSoonTask } from '../notices/bellMessage.ts'
import { groveInboxText } from '../notices/groveInboxText.ts'
import styles from './BellPanel.module.css'
import type { GroveNotifications, Notifications } from './notifications.ts'

/** "in 5 minutes", "2 hours ago"; empty for something that is no time. */
function distanceText(time: Date | string | null, now: Date): string {
  const date = parseDateValue(time)
  return date ? formatDistance(date, now, { addSuffix: true }) : ''
}

/** For what has already happened: it may be newer than the minute that `now` shows. */
const agoText = (time: Date | string | null, now: Date): string => {
  const date = parseDateValue(time)
  return date ? distanceText(date, date > now ? date : now) : ''
}

const isOverdue = (due: Date | string | null, now: Date): boolean => {
  const date = parseDateValue(due)
  return date !== null && differenceInMinutes(date, now) < 0
}

function Tile({ icon: Icon }: { readonly icon: IconComponent }) {
  return (
    <span className={`centred ${styles.tile}`}>
      <Icon size={16} />
    </span>
  )
}

type BellSectionProps = {
  readonly title: string
  readonly action?: ReactNode
  readonly children: ReactNode
  readonly onClickCapture?: MouseEventHandler
}

function BellSection({ title, action, children, onClickCapture }: BellSectionProps) {
  const id = useId()
  return (
    <section aria-labelledby={id} className={styles.section}>
      <header>
        <h3 id={id} className="caption">
          {title}
        </h3>
        {action}
      </header>
      <ul onClickCapture={onClickCapture}>{children}</ul>
    </section>
  )
}

type TaskRowProps = { readonly task: DueSoonTask; readonly now: Date; readonly onOpen: () => void }

function TaskRow({ task, now, onOpen }: TaskRowProps) {
  const late = isOverdue(task.due_at, now)
  return (
    <li>
      <button
        type="button"
        className={`pressable ${styles.row}`}
        data-late={late || undefined}
        onClick={onOpen}
      >
        <Tile icon={Clock} />
        <span className={`grow ${styles.words}`}>
          <span className={`clamp name ${styles.title}`}>{task.title}</span>
          <span className={`caption ${styles.time}`}>
            {late ? 'Was due' : 'Due'} {distanceText(task.due_at, now)}
          </span>
        </span>
      </button>
    </li>
  )
}

type GroveRowProps = {
  readonly item: InboxItem
  readonly grove: GroveNotifications
  readonly now: Date
  readonly onClose: () => void
}

const asksForAnswer = ({ kind }: InboxItem): boolean => kind === 'request' || kind === 'invite'

/** What can be done about an item, the friendly answer first. */
function choicesFor({ item, grove, onClose }: Omit<GroveRowProps, 'now'>): readonly CloudChoice[] {
  const { onAccept, onDecline } = grove
  const disabled = grove.offline || grove.busy
  if (item.kind === 'request')
    return [
      { label: 'Let them', disabled, ask: () => grove.onRespond(item, true) },
      { label: 'Not now', disabled, ask: () => grove.onRespond(item, false) },
    ]
  const closeAnd = (run: (item: InboxItem) => void) => () => {
    onClose()
    run(item)
  }
  const view = { label: 'View', ask: closeAnd(grove.onOpen) }
  if (item.kind === 'goal' && item.notice.type !== 'removed') return [view]
  if (item.kind !== 'invite') return []
  const decline = { label: 'Not now', disabled, ask: () => onDecline?.(item) }
  if (item.itemKind === 'habit') return [{ label: 'Accept', ask: closeAnd(grove.onOpen) }, decline]
  return onAccept ? [{ label: 'Accept', disabled, ask: closeAnd(onAccept) }, decline] : [view]
}

function GroveRow({ item, grove, now, onClose }: GroveRowProps) {
  const text = groveInboxText(item)
  const choices = choicesFor({ item, grove, onClose })
  const time = agoText(item.at, now)
  return (
    <li className={styles.row}>
      <Tile icon={Trees} />
      <span className={`grow ${styles.words}`}>
        <span dir="ltr" className={`clamp name ${styles.title}`}>
          {text}
        </span>
        {time && <span className={`caption ${styles.time}`}>{time}</span>}
        {choices.length > 0 && (
          <span className={styles.choices}>
            <CloudChoices
              choices={choices.map((choice, index) => ({
                variant: index === 0 ? 'soft' : 'quiet',
                ...choice,
              }))}
            />
          </span>
        )}
      </span>
      {!asksForAnswer(item) && (
        <IconButton
          label={`Dismiss: ${text}`}
          icon={X}
          size="sm"
          tooltip={false}
          onClick={() => grove.onDismiss(item)}
        />
      )}
    </li>
  )
}

const nothing: readonly InboxItem[] = []

type BellPanelProps = Notifications & { readonly count: number; readonly onClose: () => void }

export function BellPanel({ count, onClose, tasks, messages, grove, enabled, ...actions }: BellPanelProps) {
  const now = useNow()
  const panel = useRef<HTMLDivElement>(null)
  const { kept, onClickCapture } = useKeptRows(grove?.items ?? nothing)
  // What was answered, and not what was dismissed.
  const fromGrove = kept.filter((item) => asksForAnswer(item) || grove?.items.includes(item))

  // Also after a row has taken its pressed button along: the focus stays here and does not fall out of the panel.
  useEffect(() => {
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus({ preventScroll: true })
  }, [count])

  return (
    <div ref={panel} role="dialog" aria-label="Notifications" tabIndex={-1} className={styles.panel}>
      <div className={`row ${styles.header}`}>
        <h2>Notifications</h2>
        {count > 0 && <span className={styles.count}>{count}</span>}
      </div>
      <div className={styles.lists}>
        {count === 0 && fromGrove.length === 0 && (
          <EmptyState
            icon={enabled ? Bell : BellOff}
            title={enabled ? "You're all caught up" : 'Notifications are off'}
            text={
              enabled
                ? 'Tasks that are due soon and gentle nudges will show up here.'
                : 'Turn them on in settings to see due-soon reminders and nudges.'
            }
          />
        )}
        {tasks.length > 0 && (
          <BellSection title="Coming up">
            {tasks.map((task) => (
              <TaskRow
                key={task.id}
                task={task}
                now={now}
                onOpen={() => {
                  onClose()
                  actions.onOpenTasks()
                }}
              />
            ))}
          </BellSection>
        )}
        {grove && fromGrove.length > 0 && (
          <BellSection title="From your grove" onClickCapture={onClickCapture}>
            {fromGrove.map((item) => (
              <GroveRow key={item.id} item={item} grove={grove} now={now} onClose={onClose} />
            ))}
          </BellSection>
        )}
        {messages.length > 0 && (
          <BellSection
            title="Messages"
            action={
              <button
                type="button"
                className={`inline caption ${styles.link}`}
                onClick={actions.onClearMessages}
              >
                {messages.length > 1 ? 'Clear all' : 'Clear'}
              </button>
            }
          >
            {messages.map(({ id, title, message, timestamp }) => (
              <li key={id} className={styles.row}>
                <Tile icon={Sparkles} />
                <span className={`grow ${styles.words}`}>
                  <span className={`clamp name ${styles.title}`}>{title}</span>
                  {message && (
                    <span dir="ltr" className={styles.message}>
                      {message}
                    </span>
                  )}
                  <span className={`caption ${styles.time}`}>{agoText(timestamp, now)}</span>
                </span>
                <IconButton
                  label={`Dismiss ${title}`}
                  icon={X}
                  size="sm"
                  tooltip={false}
                  onClick={() => actions.onDismissMessage(id)}
                />
              </li>
            ))}
          </BellSection>
        )}
      </div>
      <div className={styles.footer}>
        <button
          type="button"
          className={`inline caption ${styles.link}`}
          onClick={() => {
            onClose()
            actions.onOpenSettings()
          }}
        >
          <Settings size={15} />
          Notification settings
        </button>
      </div>
    </div>
  )
}
