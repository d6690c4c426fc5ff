import { useEffect, useState } from 'react'
import { useGrove } from '@/friends/groveStore.tsx'
import { useFreshGrove } from '@/friends/useFreshGrove.ts'
import { onSocialChanged } from '@/platform/index.ts'
import { readRoom, type SharedHabitRoom } from './sharedRooms.ts'

type Rooms = ReadonlyMap<string, SharedHabitRoom>
const noRooms: Rooms = new Map()
const parts = ['members', 'checkins', 'habits'] as const

/** The rooms of the given items that could be read, renewed whenever Grove hears of a change. */
export function useSharedHabitRooms(itemIds: readonly (string | null | undefined)[]): Rooms {
  const { available, enabled, me, status } = useGrove()
  const usable = available && enabled && me !== null
  const [rooms, setRooms] = useState(noRooms)
  const key = usable ? [...new Set(itemIds.filter(Boolean))].sort().join(' ') : ''
  const { lastRefreshedAt } = status
  useFreshGrove(key !== '')

  useEffect(() => {
    if (!key) return
    let isCurrent = true
    const load = async () => {
      const ids = key.split(' ')
      const read = await Promise.all(ids.map(readRoom))
      if (!isCurrent) return
      setRooms(
        new Map(
          ids.flatMap((id, index) => {
            const room = read[index]
            return room ? [[id, room] as const] : []
          }),
        ),
      )
    }
    void load()
    const stop = onSocialChanged((change) => {
      if (parts.some((part) => change.parts?.includes(part))) void load()
    })
    return () => {
      isCurrent = false
      stop()
    }
  }, [key, lastRefreshedAt])

  return key ? rooms : noRooms
}
