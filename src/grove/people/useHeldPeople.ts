import { useMemo } from 'react'
import type { PersonCard } from '@bridge/grove.ts'
import { useHeldPlaces } from '@/ui/page/useHeldPlaces.ts'

/** A list that an answer takes people from keeps them until the hand has left it: the next one would come under it. */
export function useHeldPeople<Person extends PersonCard>(people: readonly Person[]) {
  const rows = useMemo(() => people.map((person) => ({ id: person.userId, person })), [people])
  const { kept, onClickCapture } = useHeldPlaces(rows)
  return { people: useMemo(() => kept.map(({ person }) => person), [kept]), onClickCapture }
}
