import { differenceInCalendarDays, format } from 'date-fns'
import { countLabel, dayOfKey } from '@/dates/dates.ts'
import type { Goal } from '../goal.ts'
import { dayAtNoon, deadlineDayText } from '../goalDays.ts'
import { type GoalColor, goalColor } from '../goalRules.ts'

export const goalWizardSteps = {
  create: ['What', 'Why & when', 'Milestones'],
  edit: ['What', 'Why & when'],
} as const

/** What stands in the wizard's fields. */
export type GoalWizardFields = {
  readonly title: string
  readonly emoji: string
  readonly color: GoalColor
  readonly area: string
  readonly why: string
  /** The target as a day key; empty for none. */
  readonly day: string
  /** The preset that the target came from, as long as it does. */
  readonly horizon: string | null
  readonly milestones: readonly string[]
  /** A milestone that is typed but not added yet. */
  readonly nextMilestone: string
  readonly withFriends: boolean
}

/** What the wizard hands over to be saved. */
export type GoalDraft = {
  readonly fields: {
    readonly title: string
    readonly emoji: string
    readonly color: GoalColor
    readonly category: string
    readonly why: string
    readonly deadline: string | null
  }
  readonly milestoneTitles: readonly string[]
  readonly options: { readonly withFriends: boolean }
}

export const wizardFieldsOf = (
  goal?: Partial<Pick<Goal, 'title' | 'emoji' | 'color' | 'category' | 'why' | 'deadline'>>,
): GoalWizardFields => ({
  title: goal?.title ?? '',
  emoji: goal?.emoji || '🎯',
  color: goalColor(goal ?? {}),
  area: goal?.category ?? '',
  why: goal?.why ?? '',
  day: deadlineDayText(goal?.deadline),
  horizon: null,
  milestones: [],
  nextMilestone: '',
  withFriends: false,
})

/** Nothing without a title. Milestones and friends come with a new goal only. */
export function goalDraftOf(
  filled: GoalWizardFields,
  { isNew, canShare }: { readonly isNew: boolean; readonly canShare: boolean },
): GoalDraft | null {
  const title = filled.title.trim()
  if (!title) return null
  return {
    fields: {
      title,
      emoji: filled.emoji,
      color: filled.color,
      category: filled.area.trim(),
      why: filled.why.trim(),
      deadline: dayAtNoon(filled.day),
    },
    milestoneTitles: isNew
      ? [...filled.milestones, filled.nextMilestone].map((text) => text.trim()).filter(Boolean)
      : [],
    options: { withFriends: isNew && canShare && filled.withFriends },
  }
}

export function targetDayHint(day: string, now: Date = new Date()): string {
  const date = dayOfKey(day)
  if (!date) return 'No target date. You can add one later.'
  const days = differenceInCalendarDays(date, now)
  const distance =
    days < 0
      ? 'in the past'
      : days < 60
        ? `in ${countLabel(days, 'day')}`
        : `in about ${Math.round(days / 30.4)} months`
  return `Target: ${format(date, 'EEEE, MMM d, yyyy')} (${distance})`
}

export const milestonesHint = (count: number): string =>
  count >= 3 && count <= 6
    ? 'Nice shape. 3 to 6 milestones is a good size.'
    : 'Optional. 3 to 6 milestones works well. You can add them later.'

/** What every step gets: the fields, and how to change them. */
export type WizardStepProps = {
  readonly fields: GoalWizardFields
  readonly onChange: (change: Partial<GoalWizardFields>) => void
}
