/*
 * Explains the rewards in a card that folds open and shut. The list of rules is built once, when
 * the module loads, with its amounts filled in from rewardRules; the component only keeps whether
 * the card is open and adds the day from which coins count.
 */
import { useId, useState, type ReactNode } from 'react'
import { format } from 'date-fns'
import { Card } from '@/ui/controls/Card.tsx'
import { ChevronDown } from '@/ui/icons/icons.tsx'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import styles from './HowRewardsWork.module.css'

const { task, focus, habit, quest, freeze } = rewardRules

/**
 * The inserted amounts follow rewardRules, but the words around them do not: "then half", "1 coin
 * per 5 minutes" and "never coins" are fixed text, to be edited by hand when those rules change.
 * Each label is also the React key of its line, so no two may be alike.
 */
const points: readonly (readonly [label: string, text: ReactNode])[] = [
  [
    'Tasks:',
    `${task.coins} coins each, +${task.focusBonus} from Today's Focus and +${task.priorityBonus} for high priority. The first ${rewardRules.taskFullUntil} tasks of a day pay in full, then half, and after ${rewardRules.taskHalfUntil} XP only. A task added and finished within ${rewardRules.taskMinAgeMinutes} minutes earns ${rewardRules.quickTaskCoins} coin.`,
  ],
  [
    'Focus:',
    `1 coin per 5 minutes up to ${focus.maxCoins}, +${focus.fullSessionBonus} for a full ${focus.fullSessionMinutes}-minute session. Sessions under ${focus.minMinutes} minutes do not earn.`,
  ],
  ['Habits:', `${habit.done} coins a check-in, ${habit.more} for doing more, once per habit per day.`],
  ['Quests:', `${quest.daily.coins} coins for each daily quest, ${quest.weekly.coins} for the weekly one.`],
  [
    'Daily limit:',
    `${rewardRules.dailyCoinCap} coins a day from everything together. Past it, work still earns XP and badges.`,
  ],
  ['Badges and levels', 'give XP, never coins.'],
  [
    'Undo is fair:',
    'marking something not done takes its coins back, doing it again gives them back once. Nothing can be farmed by toggling.',
  ],
  [
    'Streak freezes:',
    `one to start with, one earned every ${freeze.earnEveryStreakDays} days in a row, or one bought for ${freeze.price} coins. You can hold up to ${freeze.maxHeld}.`,
  ],
]

/** The rules of the rewards, folded until asked for. */
export function HowRewardsWork({ startedAt }: { readonly startedAt: string | null | undefined }) {
  const [isOpen, setIsOpen] = useState(false)
  // Ties the button to the rules it opens, and stays unique if the card appears more than once on
  // a page.
  const id = useId()
  // While folded, the rules are not in the page at all, so aria-controls is set only when there is
  // an element for it to point to. The closing note is left out when no start is known.
  return (
    <Card padding="none">
      <button
        type="button"
        className={`pressable ${styles.toggle}`}
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={() => setIsOpen(!isOpen)}
      >
        How rewards work
        <ChevronDown size={18} />
      </button>
      {isOpen && (
        <div id={id} className={styles.rules}>
          <ul>
            {points.map(([label, text]) => (
              <li key={label}>
                <b>{label}</b> {text}
              </li>
            ))}
          </ul>
          {startedAt && (
            <p className="hint">
              Coins count from {format(new Date(startedAt), 'MMMM d, yyyy')}. Badges also count everything you
              did before that.
            </p>
          )}
        </div>
      )}
    </Card>
  )
}
