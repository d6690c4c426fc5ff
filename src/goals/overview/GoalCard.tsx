/*
 * Sums up one goal as a card that opens it on a click or on Enter. The goal's status bucket
 * decides much of the look: an achieved goal gets a trophy and shows neither a next step nor its
 * last activity. Wordings that depend on time share one `now`, so the horizon, the quiet notice
 * and the last activity agree with each other. The menu and the check for the next step sit inside
 * the clickable card, so their clicks are stopped before they reach it.
 */
import { memo, type MouseEvent } from 'react'
import { RoundCheck } from '@/ui/controls/RoundCheck.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Plus, Trash2, Users } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { Menu } from '@/ui/pickers/index.tsx'
import { GoalCover } from '../covers/GoalCover.tsx'
import type { GoalListRow, GoalStatus, GoalStep } from '../goal.ts'
import {
  daysSinceGoalActivity,
  goalColor,
  goalHorizonLabel,
  goalStatusBucket,
  isGoalQuiet,
  milestoneCountLabel,
  relativeAgo,
} from '../goalRules.ts'
import { AvatarStack } from '../people/PersonAvatar.tsx'
import { useGoalPeople } from '../people/useGoalPeople.ts'
import { statusItems } from '../statusItems.ts'
import styles from './GoalCard.module.css'
import { MilestoneTrack } from './MilestoneTrack.tsx'

/**
 * These take the id, step or goal as an argument, so a list can pass the same functions to each
 * card. Functions made anew for every card would defeat its `memo`.
 */
export type GoalCardActions = {
  readonly onOpen: (id: string) => void
  readonly onCompleteStep: (step: GoalStep) => void
  readonly onSetStatus: (goal: GoalListRow, status: GoalStatus) => void
  readonly onDelete: (goal: GoalListRow) => void
}

type GoalCardProps = GoalCardActions & {
  readonly goal: GoalListRow
  /**
   * Without one the card shows a hint instead, worded by whether the goal has milestones yet. The
   * check is keyed by the step's id, so the step that follows gets a fresh control and not the
   * state of the one just ticked.
   */
  readonly nextStep: GoalStep | undefined
}

/**
 * React events bubble to the article, whose click handler opens the goal. Without this, ticking a
 * step or using the menu would open it too.
 */
const keepInside = (event: MouseEvent) => event.stopPropagation()

export const markDone = (title: string) => `Mark "${title}" done`

/**
 * `memo` skips the render while the props are the same objects as before. The hooks inside still
 * cause one of their own, which is how an untouched card moves on to a new day.
 */
export const GoalCard = memo(function GoalCard({
  goal,
  nextStep,
  onOpen,
  onCompleteStep,
  onSetStatus,
  onDelete,
}: GoalCardProps) {
  const isShared = Boolean(goal.shared_id)
  const people = useGoalPeople(goal)
  // Time comes from a hook rather than from `new Date()`, because the card must render again as
  // the clock moves on: "1 day left" turns into "Target is today" at midnight with no change in
  // the props.
  const now = useNow()
  // Also goes to the style sheet through `data-bucket` and to `statusItems`, which builds the
  // status entries of the menu from it.
  const bucket = goalStatusBucket(goal)
  const isAchieved = bucket === 'achieved'
  const horizon = goalHorizonLabel(goal, now)
  // The reason for the goal comes before its description, and an empty one falls through to it.
  // With neither, the paragraph is left out.
  const reason = goal.why || goal.description

  return (
    <article
      className={styles.card}
      data-hue={goalColor(goal)}
      data-bucket={bucket}
      tabIndex={0}
      aria-label={goal.title}
      onClick={() => onOpen(goal.id)}
      onKeyDown={(event) => {
        // Enter on a button inside the card bubbles up to here as well. Comparing the target with
        // the article itself lets it open the goal only when the card has the focus.
        if (event.key === 'Enter' && event.target === event.currentTarget) onOpen(goal.id)
      }}
    >
      <div className={styles.band}>
        <GoalCover goal={goal} className={styles.cover} />
        <span className={`centred ${styles.emblem}`}>
          <EmojiIcon e={isAchieved ? '🏆' : goal.emoji || '🎯'} size={22} />
        </span>
        {isShared && (
          <span className={`inline ${styles.shared}`}>
            <Users size={13} />
            Shared
          </span>
        )}
        <div className={styles.menu} onClick={keepInside}>
          <Menu
            label={`Actions for ${goal.title}`}
            items={[
              ...statusItems(bucket, (status) => onSetStatus(goal, status)),
              {
                label: 'Delete',
                icon: Trash2,
                danger: true,
                hidden: Boolean(goal.shared_id),
                // Reached for goals of one's own alone, since the entry is hidden once the goal
                // has a `shared_id`.
                onClick: () => onDelete(goal),
              },
            ]}
          />
        </div>
      </div>

      <div className={`column ${styles.body}`}>
        <div className={styles.words}>
          <h3 title={goal.title}>{goal.title}</h3>
          {reason && <p className={`hint clamp ${styles.reason}`}>{reason}</p>}
        </div>

        <div className={styles.progress}>
          <MilestoneTrack goal={goal} />
          <p className="caption">{milestoneCountLabel(goal.completed_phases, goal.total_phases)}</p>
        </div>

        {!isAchieved && (
          <div className={styles.next}>
            {nextStep ? (
              <div className={`row ${styles.step}`} onClick={keepInside}>
                <RoundCheck
                  key={nextStep.id}
                  label={markDone(nextStep.title)}
                  title="Mark done"
                  onToggle={() => onCompleteStep(nextStep)}
                />
                <span className={styles.nextLabel}>Next</span>
                <span className={`truncate ${styles.stepTitle}`} title={nextStep.title}>
                  {nextStep.title}
                </span>
              </div>
            ) : (
              <p className={`row hint ${styles.hint}`}>
                <Plus size={15} />
                {goal.total_phases > 0 ? 'Add the next small step' : 'Break it into milestones'}
              </p>
            )}
          </div>
        )}
        {isGoalQuiet(goal, now) && (
          <p className="caption">
            Quiet for {daysSinceGoalActivity(goal, now)} days. One small step is enough.
          </p>
        )}

        <footer className={`row caption ${styles.footer}`}>
          <span className={styles.horizon} data-tone={horizon.tone}>
            {horizon.text}
          </span>
          {!isAchieved && (
            <span className={`truncate ${styles.ago}`} title="Last activity">
              {relativeAgo(goal.last_activity_at ?? goal.updated_at, now)}
            </span>
          )}
          <AvatarStack people={people} size={22} />
        </footer>
      </div>
    </article>
  )
})
