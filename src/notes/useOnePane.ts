import { useStored } from '@/store/storedValue.ts'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import { notesLayout } from './notesStore.ts'

const narrow = '(max-width: 639px)'

/** Whether an open note takes the list's place: on the board, and where there is no room for both. */
export const isOnePane = (): boolean =>
  notesLayout.get() === 'board' || window.matchMedia?.(narrow).matches === true

export function useOnePane(): boolean {
  const [layout] = useStored(notesLayout)
  const isNarrow = useMediaQuery(narrow)
  return layout === 'board' || isNarrow
}
