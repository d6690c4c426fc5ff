import { useEffect, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { livedDay } from '@/dates/livedDay.ts'
import { diaryStore } from '../store/diaryStore.ts'
import { entryTypes, type DiaryEntryType } from '../diaryWords.ts'

async function start(type: DiaryEntryType): Promise<boolean> {
  const today = livedDay()
  const evening =
    type === 'evening' &&
    diaryStore.state
      .getState()
      .entries.find((entry) => entry.entry_type === type && entry.entry_date === today && !entry.locked)
  if (!evening) return diaryStore.startEntry(type)
  await diaryStore.openEntry(evening.id, { toWrite: true })
  return true
}

/**
 * Follows an address that asks for a new entry, once the diary is open. Answers whether the evening routine sent the
 * user here.
 */
export function useNewRequest(isReady: boolean, onStarted: () => void): boolean {
  const [params, setParams] = useSearchParams()
  const [fromRoutine, setFromRoutine] = useState(false)
  const wanted = params.get('new')
  const isFromRoutine = params.get('from') === 'winddown'
  if (isFromRoutine && !fromRoutine) setFromRoutine(true)
  useEffect(() => {
    if (!isReady || wanted === null) return
    setParams({}, { replace: true })
    const type = entryTypes.find(({ id }) => id === wanted)
    if (type) void start(type.id).then((isOpen) => isOpen && onStarted())
  }, [isReady, wanted, setParams, onStarted])
  return fromRoutine
}
