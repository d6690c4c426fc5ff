import { useEffect } from 'react'
import { keepTime } from '@/dates/keepTime.ts'
import { notesService } from './notesService.ts'

/** For a screen that shows notes. What could not be tidied waits for the next turn. */
export function useTidyNotes(): void {
  useEffect(() => {
    const tidy = () => void notesService.tidy().catch(() => undefined)
    tidy()
    return keepTime(tidy)
  }, [])
}
