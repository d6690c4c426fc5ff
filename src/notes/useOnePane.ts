import { useStored } from '@/store/storedValue.ts'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import { notesLayout } from './notesStore.ts'

/** Whether an open note takes the list's place: on the board, and where there is no room for both. */
export function useOnePane(): boolean {
  const [layout] = useStored(notesLayout)
  const isNarrow = useMediaQuery('(max-width: 639px)')
  return layout === 'board' || isNarrow
}
