import { useState } from 'react'
import { isRecord } from '@/platform/index.ts'
import { metaValue, useMetaValue } from '@/store/metaValue.ts'
import { listOf } from '@/store/parsers.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { withIdeaBack, withNewIdea, withoutIdea, type ExtensionSuggestion } from './extensionIdeas.ts'

/** Extension id to true, for every extension that the user would use. */
type ExtensionInterest = Readonly<Record<string, true>>

const extensionInterest = metaValue<ExtensionInterest>('ext_interest', (stored) =>
  isRecord(stored) ? (stored as ExtensionInterest) : {},
)

const isIdea = (entry: unknown): entry is ExtensionSuggestion =>
  isRecord(entry) && typeof entry.text === 'string' && typeof entry.at === 'string'

/** Newest first. */
export const extensionIdeas = metaValue<readonly ExtensionSuggestion[]>(
  'ext_suggestions',
  (stored) => listOf(isIdea)(stored) ?? [],
)

function withMark(interest: ExtensionInterest, id: string, marked: boolean): ExtensionInterest {
  const { [id]: _, ...others } = interest
  return marked ? { ...others, [id]: true } : others
}

/** What the user would like to have: marked extensions and ideas of their own. */
export function useExtensionWishes() {
  const interest = useMetaValue(extensionInterest)
  const ideas = useMetaValue(extensionIdeas)
  const [error, setError] = useState('')
  const tell = async (change: Promise<unknown>, failed: string): Promise<boolean> => {
    setError('')
    const isDone = await succeeds(change)
    if (!isDone) setError(failed)
    return isDone
  }

  return {
    interest,
    ideas,
    error,
    toggle(id: string) {
      const marked = !interest[id]
      void tell(
        extensionInterest.change((before) => withMark(before, id, marked)),
        'Could not save that choice.',
      )
    },
    addIdea(text: string) {
      const idea = { text, at: new Date().toISOString() }
      return tell(
        extensionIdeas.change((before) => withNewIdea(before, idea)),
        'Could not save your idea.',
      )
    },
    removeIdea(idea: ExtensionSuggestion) {
      const removal = changeWithUndo({
        change: () => extensionIdeas.change((before) => withoutIdea(before, idea)),
        restore: () => extensionIdeas.change((before) => withIdeaBack(before, idea)),
        message: 'Idea removed.',
      })
      void tell(removal, 'Could not remove that idea.')
    },
  }
}
