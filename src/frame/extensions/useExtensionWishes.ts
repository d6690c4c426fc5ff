import { useCallback, useEffect, useRef, useState } from 'react'
import {
  extensionInterestStore,
  type ExtensionInterest,
  type ExtensionSuggestion,
} from '@/today/extensionInterestStore.ts'
import { removeWithUndo } from '@/store/takeBack.ts'
import { withIdeaBack, withNewIdea, withoutIdea } from './extensionIdeas.ts'

type StoredList<T> = {
  readonly read: () => Promise<T>
  readonly write: (value: T) => Promise<void>
}

const interestList: StoredList<ExtensionInterest> = {
  read: extensionInterestStore.getInterest,
  write: extensionInterestStore.setInterest,
}
const ideaList: StoredList<readonly ExtensionSuggestion[]> = {
  read: extensionInterestStore.getSuggestions,
  write: extensionInterestStore.setSuggestions,
}

function withMark(interest: ExtensionInterest, id: string, marked: boolean): ExtensionInterest {
  const { [id]: _, ...others } = interest
  return marked ? { ...others, [id]: true } : others
}

type Update<T> = (before: T) => T

/**
 * A value that is shown at once and stored whole. One that could not be read is read again before the first write,
 * which would otherwise replace all that is stored by this one change.
 */
function useStoredList<T>(list: StoredList<T>, empty: T) {
  const [value, setValue] = useState(empty)
  const [loaded, setLoaded] = useState(false)
  const current = useRef(empty)
  const isKnown = useRef(false)
  /** Made before the stored value was known. */
  const early = useRef<Update<T>[]>([])
  const queue = useRef<Promise<unknown>>(Promise.resolve())

  const show = useCallback((next: T) => {
    current.current = next
    setValue(next)
  }, [])

  const learn = useCallback(async () => {
    if (isKnown.current) return
    const stored = await list.read()
    if (isKnown.current) return
    isKnown.current = true
    show(early.current.reduce<T>((before, update) => update(before), stored))
  }, [list, show])

  useEffect(() => {
    void learn()
      .catch(() => undefined)
      .then(() => setLoaded(true))
  }, [learn])

  const change = useCallback(
    (update: Update<T>): Promise<void> => {
      if (!isKnown.current) early.current.push(update)
      show(update(current.current))
      const write = queue.current.then(learn).then(() => list.write(current.current))
      // One failed write does not hold up the next.
      queue.current = write.catch(() => undefined)
      return write
    },
    [list, learn, show],
  )

  return { value, loaded, change }
}

const noInterest: ExtensionInterest = {}
const noIdeas: readonly ExtensionSuggestion[] = []

/** What the user would like to have: marked extensions and ideas of their own. */
export function useExtensionWishes() {
  const interest = useStoredList(interestList, noInterest)
  const ideas = useStoredList(ideaList, noIdeas)
  const [error, setError] = useState('')
  const loaded = interest.loaded && ideas.loaded

  return {
    interest: interest.value,
    ideas: ideas.value,
    error,
    toggle(id: string) {
      if (!loaded) return
      setError('')
      const marked = !interest.value[id]
      interest
        .change((before) => withMark(before, id, marked))
        .catch(() => setError('Could not save that choice.'))
    },
    addIdea(text: string) {
      setError('')
      const idea = { text, at: new Date().toISOString() }
      ideas.change((before) => withNewIdea(before, idea)).catch(() => setError('Could not save your idea.'))
    },
    removeIdea(idea: ExtensionSuggestion) {
      const ignore = () => undefined
      void removeWithUndo({
        remove: () => ideas.change((before) => withoutIdea(before, idea)).catch(ignore),
        restore: () => ideas.change((before) => withIdeaBack(before, idea)).catch(ignore),
        message: 'Idea removed.',
      })
    },
  }
}
