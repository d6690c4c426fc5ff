import { isRecord } from '@/platform/index.ts'
import { flag } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'

export const introSeen = storedValue({
  key: 'habits_intro_seen',
  fallback: false,
  parse: flag,
  follows: true,
})

/** Null until the user has folded the ideas or opened them. */
export const ideasCollapsed = storedValue<boolean | null>({
  key: 'habits_ideas_collapsed',
  fallback: null,
  parse: flag,
  follows: true,
})

export type OpenLists = { readonly notToday: boolean; readonly paused: boolean; readonly archived: boolean }

export const openLists = storedValue<OpenLists>({
  key: 'habits_open_lists',
  fallback: { notToday: false, paused: false, archived: false },
  parse: (stored) =>
    isRecord(stored)
      ? {
          notToday: stored.notToday === true,
          paused: stored.paused === true,
          archived: stored.archived === true,
        }
      : undefined,
})

export type HiddenCards = {
  /** The Monday of the week whose review was put away. */
  readonly review?: string
  /** The day on which the welcome was put away. */
  readonly welcome?: string
  readonly actionsTip?: true
}

export const hiddenCards = storedValue<HiddenCards>({
  key: 'habits_cards_hidden',
  fallback: {},
  parse: (stored) =>
    isRecord(stored)
      ? {
          ...(typeof stored.review === 'string' && { review: stored.review }),
          ...(typeof stored.welcome === 'string' && { welcome: stored.welcome }),
          ...(stored.actionsTip === true && { actionsTip: true }),
        }
      : undefined,
  follows: true,
})
