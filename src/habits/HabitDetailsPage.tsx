import { useState } from 'react'
import { Link, Navigate, useNavigate, useParams } from 'react-router-dom'
import { countLabel } from '@/dates/dates.ts'
import { useGoals } from '@/goals/goalsStore.tsx'
import { socialApi } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Archive, ArchiveRestore, Pause, Pencil, Play, Target, Trash2 } from '@/ui/icons/icons.tsx'
import { Menu } from '@/ui/pickers/index.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { WayBack } from '@/ui/page/topBar.tsx'
import { HabitBuddiesPanel } from './buddies/HabitBuddiesPanel.tsx'
import { HabitBuilder } from './builder/HabitBuilder.tsx'
import { changedSince } from './builder/habitDraft.ts'
import styles from './detail/HabitDetail.module.css'
import { HabitHeatmap } from './detail/HabitHeatmap.tsx'
import { HabitInsights, HabitNumbers } from './detail/HabitNumbers.tsx'
import { timeOfDayOf, type HabitWithStats } from './habit.ts'
import { HabitGlyph } from './HabitGlyph.tsx'
import { scheduleLabel } from './habitSchedule.ts'
import { intentionSentence, lowerFirstLetter } from './habitWords.ts'
import { useHabits } from './habitsStore.tsx'

export function HabitDetailsPage() {
  const { id } = useParams()
  const { allHabits, loading } = useHabits()
  const habit = allHabits.find((entry) => entry.id === id)
  const [last, setLast] = useState(habit)
  if (habit && habit !== last) setLast(habit)
  // One that another PC has deleted stays until its page is left: a form may be open there.
  const shown = habit ?? (last?.id === id ? last : undefined)
  return (
    <>
      {shown && <HabitDetails key={shown.id} habit={shown} />}
      {!habit && !loading && <Navigate to="/habits" replace />}
    </>
  )
}

const tellFailure = () => void toastSink()?.('That could not be saved. Nothing was changed.', 'error')

function HabitDetails({ habit }: { readonly habit: HabitWithStats }) {
  const store = useHabits()
  const { goals } = useGoals()
  const navigate = useNavigate()
  const confirm = useConfirm()
  const { settings } = useSettings()
  /** As it was when the form was opened. */
  const [edited, setEdited] = useState<HabitWithStats | null>(null)
  const goal = goals.find((entry) => entry.id === habit.goal_id)
  const { status, title } = habit
  const sentence = intentionSentence(habit)
  /** The rewards take back what was earned with check-ins that are no longer there. */
  const earned =
    settings.momentum.enabled && habit.stats.totalDone > 0
      ? ', with the coins that it has earned and the days that it has kept in your show-up streak'
      : ''
  const run = (work: Promise<unknown>) => void work.catch(tellFailure)
  const archive = () => run(store.archiveHabit(habit.id))

  /** Nothing tries again later to take a deleted habit from friends. Answers whether it may go. */
  async function leaveFriends(itemId: string): Promise<boolean> {
    const answer = await socialApi.leave(itemId, false)
    if (answer.ok || answer.error.code === 'not_found') return true
    return confirm({
      title: `Your friends would keep “${title}”`,
      body: settings.grove.enabled
        ? "Grove can't be reached now, so your friends would go on seeing you in it, with your check-ins. Once you're connected again, deleting it takes you out there, too."
        : 'Grove is paused, so your friends would go on seeing you in it, with your check-ins. Turn it on in Settings first: then deleting it takes you out there, too.',
      tone: 'danger',
      confirmLabel: 'Delete anyway',
      cancelLabel: 'Keep it for now',
      // It may take the cloud a moment to say no.
      comesByItself: true,
    })
  }

  async function confirmDeleteHabit(): Promise<void> {
    const agreed = await confirm({
      title: `Delete “${title}”?`,
      body: `Removes the habit and ${countLabel(habit.logs.length, 'day')} of history${earned}. This can't be undone.`,
      tone: 'danger',
      confirmLabel: 'Delete habit',
      cancelLabel: 'Keep it',
      alternatives: [status !== 'archived' && { label: 'Archive instead', onSelect: archive }],
    })
    if (!agreed) return
    if (habit.shared_habit_id && !(await leaveFriends(habit.shared_habit_id))) return
    try {
      await store.deleteHabit(habit.id)
    } catch {
      return tellFailure()
    }
    toastSink()?.('Habit deleted.', 'success')
    await navigate('/habits')
  }

  return (
    <div className={styles.page} data-hue={habit.color || 'teal'}>
      <WayBack onClick={() => void navigate('/habits')}>Habits</WayBack>
      <PageHeader title={title}>
        <Button icon={Pencil} onClick={() => setEdited(habit)}>
          Edit
        </Button>
        <Menu
          label="Habit actions"
          items={[
            {
              label: 'Pause',
              icon: Pause,
              hidden: status !== 'active',
              onClick: () => run(store.pauseHabit(habit.id)),
            },
            {
              label: 'Resume',
              icon: Play,
              hidden: status !== 'paused',
              onClick: () => run(store.resumeHabit(habit)),
            },
            { label: 'Archive', icon: Archive, hidden: status === 'archived', onClick: archive },
            {
              label: 'Restore',
              icon: ArchiveRestore,
              hidden: status !== 'archived',
              onClick: () => run(store.unarchiveHabit(habit.id)),
            },
            { label: 'Delete', icon: Trash2, danger: true, onClick: () => void confirmDeleteHabit() },
          ]}
        />
      </PageHeader>
      <div className={`row ${styles.about}`}>
        <span className={`centred ${styles.emblem}`}>
          <HabitGlyph emoji={habit.emoji} size={30} />
        </span>
        <div className={`grow ${styles.words}`}>
          <p className={`row hint ${styles.tags}`}>
            {scheduleLabel(habit)} · {timeOfDayOf(habit).label}
            {status !== 'active' && <Pill>{status === 'paused' ? 'Paused' : 'Archived'}</Pill>}
            {habit.cue_type === 'urge' && <Pill>Replacement habit</Pill>}
          </p>
          {habit.identity && (
            <p className={styles.identity}>
              I&apos;m becoming someone who {lowerFirstLetter(habit.identity)}.
            </p>
          )}
          {sentence && <blockquote>{sentence}</blockquote>}
          {goal && (
            <Link to={`/goals/${goal.id}`} className={`inline hint ${styles.goal}`}>
              <Target size={15} /> Supports <EmojiIcon e={goal.emoji || '🎯'} /> {goal.title}
            </Link>
          )}
        </div>
      </div>
      <HabitNumbers habit={habit} />
      <Card as="section" className={styles.panel}>
        <h2>Last 12 months</h2>
        <p className="caption">Forgot to check in? Click a past day to fix it.</p>
        <HabitHeatmap habit={habit} onFix={(date, kind) => run(store.setHabitLog(habit.id, date, kind))} />
      </Card>
      <div className={styles.panels}>
        <HabitInsights key={habit.id} habit={habit} />
        <HabitBuddiesPanel habit={habit} />
      </div>
      <HabitBuilder
        isOpen={edited !== null}
        initialData={edited}
        otherHabits={store.allHabits}
        onClose={() => setEdited(null)}
        onSave={async (fields) => {
          await store.updateHabit(habit.id, changedSince(edited ?? habit, fields))
          toastSink()?.('Habit updated', 'success')
        }}
      />
    </div>
  )
}
