import { useMemo } from 'react'
import type { PersonCard } from '@bridge/grove.ts'
import { useKeptRows } from '@/ui/page/useKeptRows.ts'

/** A list that an answer takes people from. */
export function useHeldPeople<Person extends PersonCard>(people: readonly Person[], view?: string) {
  const rows = useMemo(() => people.map((person) => ({ id: person.userId, person })), [people])
  const { kept, onClickCapture } = useKeptRows(rows, view)
  return { people: useMemo(() => kept.map(({ person }) => person), [kept]), onClickCapture }
}
