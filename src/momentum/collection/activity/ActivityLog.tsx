/*
 * Shows the reward ledger as a log of days, each with its sums of coins and XP and its rows.
 * activityDays groups the ledger, and the component shows a growing number of those days, telling
 * the parent each time more are wanted. Beside the heading stands the outcome of the ledger check,
 * which the parent runs and passes in.
 */
import { useMemo, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { CheckCircle, ChevronDown, ShieldAlert, ShieldCheck } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import type { RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { SectionHeading } from '../../page/PageSection.tsx'
import { activityDayLabel, activityDays, withSign } from './activityDays.ts'
import styles from './ActivityLog.module.css'
import { activityRowText } from './activityRowText.ts'

type ActivityLogProps = {
  readonly ledger: readonly RewardLedgerEntry[]
  /** None while the check of the ledger runs, and when it could not run. */
  readonly integrity: { readonly ok: boolean; readonly rows: number } | null | undefined
  /** Told how many days are wanted now; the ledger may hold only the newest. */
  readonly onShowDays?: (count: number) => void
}

/**
 * Both the number of days at the start and the number each press adds.
 */
const daysAtOnce = 7

export function ActivityLog({ ledger, integrity, onShowDays }: ActivityLogProps) {
  const now = useNow()
  const [shown, setShown] = useState(daysAtOnce)
  // Depends on the ledger alone: a new time from useNow only changes the day labels and does not
  // group the rows again.
  const days = useMemo(() => activityDays(ledger), [ledger])
  const showOlder = () => {
    setShown(shown + daysAtOnce)
    // The sum is made again because shown keeps its old value until the next render. The first
    // press asks for 14 days, and the parent needs the new number, not the old one.
    onShowDays?.(shown + daysAtOnce)
  }
  // A check from before the first row says nothing about this log.
  const isChecked = integrity && (integrity.rows > 0 || ledger.length === 0)
  // The slice takes days from the front, so it relies on activityDays putting the newest first.
  // With 20 days the log shows 7, then 14, then all 20, and the button goes. If the ledger holds
  // only the newest days, the button comes back once the parent passes more than are shown. The
  // sign is dropped before choosing the word, so -1 also reads "coin".
  return (
    <Card as="section" padding="lg" aria-label="Activity log" className={`column ${styles.log}`}>
      <header className={`row ${styles.head}`}>
        <SectionHeading icon={CheckCircle} title="Activity log" />
        {isChecked && <IntegrityMark {...integrity} />}
      </header>
      {days.length === 0 && (
        <p className={styles.empty}>
          Finish a task, focus for 10 minutes or check in a habit, and it shows up here.
        </p>
      )}
      <div className={`column ${styles.days}`} role="group" aria-label="Days" tabIndex={0}>
        {days.slice(0, shown).map(({ day, rows, coins, xp }) => (
          <section key={day} className={styles.day}>
            <h3>
              {activityDayLabel(day, now)}
              <span className="caption">
                {withSign(coins)} {Math.abs(coins) === 1 ? 'coin' : 'coins'} · {withSign(xp)} XP
              </span>
            </h3>
            <ul>
              {rows.map((row) => (
                <ActivityRow key={row.id} row={row} />
              ))}
            </ul>
          </section>
        ))}
        {days.length > shown && (
          <Button variant="quiet" size="sm" icon={ChevronDown} className={styles.older} onClick={showOlder}>
            Show older
          </Button>
        )}
      </div>
    </Card>
  )
}

/**
 * The number of entries is told only when the check passed; otherwise a warning takes its place,
 * and data-broken is there for the styles.
 */
const IntegrityMark = ({ ok, rows }: { readonly ok: boolean; readonly rows: number }) => (
  <span
    className={`row caption ${styles.integrity}`}
    data-broken={!ok || undefined}
    title="Every entry is chained to the one before it, so edits made outside the app show up here."
  >
    {ok ? <ShieldCheck size={15} /> : <ShieldAlert size={15} />}
    {ok ? `${countLabel(rows, 'entry', 'entries')}, all intact` : 'Some entries were changed outside the app'}
  </span>
)

/**
 * Amounts of zero are left out, so a row that moved only XP shows no coins. Negative coins are
 * marked as spent.
 */
function ActivityRow({ row }: { readonly row: RewardLedgerEntry }) {
  // Renamed with a capital because JSX takes a lowercase tag for an HTML element.
  const { icon: Icon, text, note } = activityRowText(row)
  return (
    <li className={styles.row}>
      <Icon size={16} />
      <span className={`grow ${styles.words}`}>
        <span>{text}</span>
        {note && <small className="caption">{note}</small>}
      </span>
      {row.coins !== 0 && (
        <span className={`name ${styles.coins}`} data-spent={row.coins < 0 || undefined}>
          <CoinMark size={14} />
          {withSign(row.coins)}
        </span>
      )}
      {row.xp !== 0 && <span className={styles.xp}>{withSign(row.xp)} XP</span>}
    </li>
  )
}
