/*
 * Turns the result of a reconcile into short messages and shows them as toasts. The list is built
 * first, without side effects, with earnings at its head, then badges, a welcome back and streak
 * freezes. Telling it walks the list in that order and plays a coin sound if it opens with earned
 * coins.
 */
import { countLabel } from '@/dates/dates.ts'
import { openRoute } from '@/platform/index.ts'
import { playCue } from '@/sound/cues.ts'
import type { ShowToast, ToastAction, ToastType } from '@/ui/toasts/toastSink.ts'
import type { LedgerSource } from './ledger/ledgerEntry.ts'
import type { ReconcileResult } from './reconcile/reconcileService.ts'
import { dailyLimitNote } from './rules/rewardRules.ts'

/** The words for a single earning. */
export const rewardSourceLabels: Readonly<Partial<Record<LedgerSource, string>>> = {
  task: 'a task',
  focus: 'a focus session',
  habit: 'a check-in',
  lucky: 'a lucky find',
  restore: 'what is done again',
}

/**
 * `badge` holds the id of an unlocked badge; its presence is what gives the toast a button.
 */
export type News = { readonly text: string; readonly type: ToastType; readonly badge?: string }

/**
 * Gives one message at most, however many rows were added.
 */
function earningNews({ added }: ReconcileResult): readonly News[] {
  // The label table doubles as a filter: sources without words, such as `reverse`, `badge` and
  // `restart`, do not count as earnings here.
  const earnings = added.filter(({ source }) => rewardSourceLabels[source])
  const coins = earnings.reduce((sum, row) => sum + row.coins, 0)
  const [first] = earnings
  // The source is named only for a single earning. As soon as any coins came in, the limit is not
  // mentioned, even if another row was cut to 0.
  if (coins > 0 && first) {
    const { source } = first
    const single = ` for ${rewardSourceLabels[source]}${source === 'lucky' ? '!' : ''}`
    return [{ text: `+${countLabel(coins, 'coin')}${earnings.length === 1 ? single : ''}`, type: 'success' }]
  }
  // Searches inside the note, since the limit may be one sentence among several joined ones.
  return earnings.some(({ note }) => note?.includes(dailyLimitNote))
    ? [{ text: 'Daily coin limit reached. Your work still counts for XP and badges.', type: 'info' }]
    : []
}

/** What a reconcile has brought, in the order in which it is told. */
export function newsOf(result: ReconcileResult): readonly News[] {
  const { badges, welcomeBack, freezesUsed, freezesEarned } = result
  // Reads "0 missed days" for an empty list, but that text is used only when a freeze was spent.
  const covered = freezesUsed.length === 1 ? 'a missed day' : `${freezesUsed.length} missed days`
  return [
    ...earningNews(result),
    ...badges.map(({ id, name }): News => ({ text: `Badge unlocked: ${name}`, type: 'success', badge: id })),
    ...(welcomeBack
      ? [
          {
            text: `Welcome back! +${countLabel(welcomeBack.coins, 'coin')} to restart.`,
            type: 'success' as const,
          },
        ]
      : []),
    ...(freezesUsed.length > 0
      ? [{ text: `A streak freeze covered ${covered}. Your streak is safe.`, type: 'info' as const }]
      : []),
    ...(freezesEarned.length > 0
      ? [{ text: 'You earned a streak freeze for 7 days in a row.', type: 'success' as const }]
      : []),
  ]
}

/**
 * Shared by the toasts of all badges, as it leads to the same page whichever was unlocked.
 */
const seeBadge: ToastAction = {
  label: 'See it',
  onClick: () => openRoute('/momentum'),
}

export function tellRewards(result: ReconcileResult, showToast: ShowToast): void {
  const news = newsOf(result)
  // Relies on the wording: only the earnings message starts with "+", and it comes first if there
  // is one. A badge or a welcome alone stays silent, and so does an empty list.
  if (news[0]?.text.startsWith('+')) playCue('coin')
  for (const { text, type, badge } of news) showToast(text, type, { action: badge ? seeBadge : null })
}
