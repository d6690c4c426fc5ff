import { format } from 'date-fns'
import { Button } from '@/ui/controls/Button.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { BookOpen, Lock } from '@/ui/icons/icons.tsx'
import { dayOfEntry, type DiaryEntryView } from '../diaryEntry.ts'
import { entryTypes, promptOfDay, type DiaryEntryType } from '../diaryWords.ts'
import { SyncedPinForm } from '../lock/SyncedPinForm.tsx'
import styles from './Panels.module.css'

export function WelcomePanel({
  today,
  wroteToday,
  onStart,
}: {
  readonly today: string
  readonly wroteToday: boolean
  readonly onStart: (type: DiaryEntryType) => void
}) {
  return (
    <section className={styles.welcome}>
      <span className={`centred ${styles.book}`}>
        <BookOpen size={26} />
      </span>
      <h2>{wroteToday ? 'You wrote today. Want to add more?' : 'How was today?'}</h2>
      <p>Pick a way in. Even one line is worth it.</p>
      <div className={styles.ways}>
        {entryTypes.map(({ id, emoji, label, hint }) => (
          <button key={id} type="button" onClick={() => onStart(id)}>
            <EmojiIcon e={emoji} size={20} />
            <span>
              <b>{label}</b>
              {id === 'prompt' ? `“${promptOfDay(today)}”` : hint}
            </span>
          </button>
        ))}
      </div>
    </section>
  )
}

export type OtherPin = 'none' | 'offer' | 'conflict'
export type SyncNow = { readonly isSyncing: boolean; readonly syncNow: () => void }

export const SyncNowButton = ({ isSyncing, syncNow }: SyncNow) => (
  <Button size="sm" disabled={isSyncing} onClick={syncNow}>
    {isSyncing ? 'Syncing…' : 'Sync now'}
  </Button>
)

type CantOpenPanelProps = SyncNow & {
  readonly entry: DiaryEntryView
  readonly otherPin: OtherPin
  readonly onAdopt: (pin: string) => Promise<boolean>
}

export function CantOpenPanel({ entry, otherPin, onAdopt, ...sync }: CantOpenPanelProps) {
  const reason = entry.broken
    ? 'was locked with a different diary PIN.'
    : 'was locked on another device, and its key is not here yet.'
  return (
    <section className={styles.closed}>
      <span className={`centred ${styles.book}`}>
        <Lock size={24} />
      </span>
      <h2>Can&apos;t open this entry on this PC</h2>
      <p>
        Your entry from {format(dayOfEntry(entry), 'EEEE, MMM d')} {reason} It is kept safe and untouched.
      </p>
      {otherPin === 'none' ? (
        <>
          <SyncNowButton {...sync} />
          <p className={styles.hint}>
            Open Pellmora once on the PC where you wrote this. After it syncs, you can enter that PC&apos;s
            PIN here.
          </p>
        </>
      ) : (
        <SyncedPinForm
          hint={
            otherPin === 'offer'
              ? 'Your other PC uses a different diary PIN. Enter it to open this entry. Your entries on this PC are re-locked with it.'
              : ''
          }
          onAdopt={onAdopt}
        />
      )}
    </section>
  )
}
