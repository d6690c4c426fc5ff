import { oneOf } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import type { GoalStatus } from '../goal.ts'

/** How this PC shows the goals page. */

export const goalsTab = storedValue<GoalStatus>({
  key: 'goals_tab',
  fallback: 'active',
  parse: oneOf('active', 'someday', 'achieved'),
})

export type GoalsView = 'cards' | 'timeline'
export const goalsView = storedValue<GoalsView>({
  key: 'goals_view',
  fallback: 'cards',
  parse: oneOf('cards', 'timeline'),
})

/** The UTC date on which the advice about too many active goals was put away. */
export const nudgeHiddenOn = storedValue<string>({
  key: 'goals_wip_nudge_hidden',
  fallback: '',
  parse: (stored) => (typeof stored === 'string' ? stored : undefined),
})
