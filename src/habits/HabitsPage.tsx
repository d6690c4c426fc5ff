import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { countLabel, dayKey } from '@/dates/dates.ts'
import { useStored } from '@/store/storedValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { CouldNotRead, EmptyState } from '@/ui/controls/EmptyState.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { BookOpen, Plus } from '@/ui/icons/icons.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { useKeptRows } from '@/ui/page/useKeptRows.ts'
import { useNow } from '@/ui/page/useNow.ts'
import { usePainted } from '@/ui/page/usePainted.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { buddyList } from './buddies/sharedRooms.ts'
import { useSharedHabitRooms } from './buddies/useSharedHabitRooms.ts'
import { HabitBuilder } from './builder/HabitBuilder.tsx'
import { changedSince } from './builder/habitDraft.ts'
import type { HabitWithStats, NewHabit } from './habit.ts'
import { habitsNeedingReview } from './habitInsights.ts'
import { useHabits } from './habitsStore.tsx'
import { HabitIdeaReader } from './ideas/HabitIdeaReader.tsx'
import { HabitIdeasSection } from './ideas/HabitIdeasSection.tsx'
import {
  brokenHabits,
  currentDayPart,
  firstOfGroups,
  habitDay,
  habitsGreeting,
  isReviewDue,
  notTodayNote,
  reviewWeek,
} from './page/habitDay.ts'
import { HabitListSection } from './page/HabitListSection.tsx'
import { ActionsTip, WeeklyReview, WelcomeBack } from './page/HabitNotes.tsx'
import styles from './page/HabitsPage.module.css'
import { hiddenCards, ideasCollapsed, introSeen, openLists, type OpenLists } from './page/habitsValues.ts'
import { TodayCard } from './page/TodayCard.tsx'
import { useHabitInvite } from './page/useHabitInvite.ts'
import { useHabitActions } from './page/useHabitActions.ts'
import { HabitRow } from './row/HabitRow.tsx'
import { SproutIcon } from './SproutIcon.tsx'

const foldedFrom = 3
/** What a high window shows of a long list. */
const habitsInSight = 12

export function HabitsPage() {
  const { habits, allHabits, loading, error, refreshHabits, createHabit, updateHabit } = useHabits()
  const invitation = useHabitInvite()
  const navigate = useNavigate()
  const now = useNow()
  const { justChecked, ...actions } = useHabitActions()
  const rooms = useSharedHabitRooms(allHabits.map((habit) => habit.shared_habit_id))
  const [isIntroSeen, setIntroSeen] = useStored(introSeen)
  const [folded, setFolded] = useStored(ideasCollapsed)
  const [lists, setLists] = useStored(openLists)
  const [hidden, setHidden] = useStored(hiddenCards)
  const [reader, setReader] = useState<number | null>(null)
  const [builder, setBuilder] = useState<{
    readonly habit: HabitWithStats | null
    readonly easier?: boolean
  } | null>(null)

  const day = useMemo(() => habitDay(habits, allHabits), [habits, allHabits])
  const today = dayKey(now)
  // The card above the habits goes with the last check-in that it waits for.
  const { kept: broken, onClickCapture } = useKeptRows(
    useMemo(() => brokenHabits(habits), [habits]),
    today,
  )
  const isPainted = usePainted('habits')
  const groups = isPainted ? day.groups : firstOfGroups(day.groups, habitsInSight)
  const needReview = useMemo(() => habitsNeedingReview(habits), [habits])
  const week = reviewWeek(now)
  const isEmpty = habits.length === 0 && day.paused.length === 0
  const isFolded = folded ?? habits.length >= foldedFrom
  const shownIdea = reader ?? (!loading && !error && !isIntroSeen && !invitation.wasInvited ? 0 : null)

  const build = () => setBuilder({ habit: null })
  const closeReader = () => {
    setReader(null)
    setIntroSeen(true)
  }
  const openHabit = useMemo(() => (habit: HabitWithStats) => void navigate(`/habits/${habit.id}`), [navigate])
  const save = async (fields: NewHabit) => {
    const edited = builder?.habit
    if (!edited && invitation.invite && !builder) return invitation.join(fields)
    if (edited) await updateHabit(edited.id, changedSince(edited, fields))
    else await createHabit(fields)
    toastSink()?.(
      edited ? 'Habit updated' : `${fields.title} starts today. Two minutes is enough.`,
      'success',
    )
    return true
  }
  const listProps = (list: keyof OpenLists) => ({
    open: lists[list],
    onToggle: () => setLists((current) => ({ ...current, [list]: !current[list] })),
    onOpen: openHabit,
  })

  return (
    <div className={styles.page} onClickCapture={onClickCapture}>
      <PageHeader title="Habits" note={habitsGreeting(now)}>
        <Button icon={BookOpen} onClick={() => setReader(0)}>
          How habits work
        </Button>
        <Button variant="primary" icon={Plus} onClick={build}>
          New habit
        </Button>
      </PageHeader>
      {error && allHabits.length === 0 ? (
        <CouldNotRead what="Your habits" onRetry={refreshHabits} />
      ) : !loading && isEmpty ? (
        <EmptyState
          icon={<SproutIcon size={28} />}
          title="Start with one tiny habit"
          text="Pick something you can do in two minutes, and tie it to something you already do every day. That's the whole trick."
          action={
            <div className="row">
              <Button variant="primary" onClick={build}>
                Build my first habit
              </Button>
              <Button onClick={() => setReader(0)}>How habits work</Button>
            </div>
          }
        />
      ) : (
        <>
          <TodayCard day={day} />
          <div className={styles.notes}>
            {broken.length > 0 && hidden.welcome !== today && (
              <WelcomeBack
                broken={broken}
                onClose={() => setHidden((cards) => ({ ...cards, welcome: today }))}
              />
            )}
            {isReviewDue(habits, now) && hidden.review !== week && (
              <WeeklyReview
                habits={needReview}
                onEdit={(habit) => setBuilder({ habit, easier: true })}
                onClose={() => setHidden((cards) => ({ ...cards, review: week }))}
              />
            )}
          </div>
          {groups.map((group) => (
            <section key={group.id} aria-label={group.label} className={styles.group}>
              <h2 className="row hint" data-now={group.id === currentDayPart(now) || undefined}>
                <EmojiIcon e={group.emoji} /> {group.label}
                {group.id === currentDayPart(now) && <span className={styles.now}>Now</span>}
              </h2>
              <ul>
                {group.habits.map((habit) => (
                  <HabitRow
                    key={habit.id}
                    habit={habit}
                    justChecked={justChecked === habit.id}
                    buddies={habit.shared_habit_id ? buddyList(rooms.get(habit.shared_habit_id)) : undefined}
                    onOpen={openHabit}
                    onCheck={actions.onCheck}
                    onMore={actions.onMore}
                    onLess={actions.onLess}
                    onSkip={actions.onSkip}
                    onClear={actions.onClear}
                    onPause={actions.onPause}
                  />
                ))}
              </ul>
            </section>
          ))}
          {day.groups.length > 0 && !hidden.actionsTip && (
            <ActionsTip onClose={() => setHidden((cards) => ({ ...cards, actionsTip: true }))} />
          )}
        </>
      )}
      <div className={styles.lists}>
        <HabitListSection
          {...listProps('notToday')}
          title="Not today"
          habits={day.notToday}
          noteOf={(habit) => notTodayNote(habit, now)}
          action="Check in"
          actionName={(habit) => `Check in ${habit.title} anyway`}
          onAct={actions.onCheck}
        />
        <HabitListSection
          {...listProps('paused')}
          title="Paused"
          habits={day.paused}
          noteOf={() => 'Paused, history kept'}
          action="Resume"
          onAct={actions.onResume}
        />
        <HabitListSection
          {...listProps('archived')}
          title="Archived"
          habits={day.archived}
          noteOf={(habit) => countLabel(habit.stats.totalDone, 'check-in')}
          action="Restore"
          onAct={actions.onRestore}
        />
      </div>
      {!loading && (
        <HabitIdeasSection collapsed={isFolded} onToggle={() => setFolded(!isFolded)} onOpen={setReader} />
      )}
      <HabitBuilder
        isOpen={builder !== null || invitation.invite !== null}
        initialData={builder?.habit}
        easier={builder?.easier}
        invite={builder ? null : invitation.invite}
        otherHabits={allHabits}
        onClose={() => (builder ? setBuilder(null) : invitation.drop())}
        onSave={save}
        onLinkExisting={invitation.link}
        onDeclineInvite={() => void invitation.decline()}
        onOpenIntro={() => setReader(0)}
      />
      <HabitIdeaReader
        isOpen={shownIdea !== null}
        start={shownIdea ?? 0}
        onClose={closeReader}
        onBuild={() => {
          closeReader()
          if (!builder) build()
        }}
      />
    </div>
  )
}
