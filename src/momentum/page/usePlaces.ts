import { useEffect, useMemo, useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { gardenService, type GardenStatus } from '@/garden/gardenService.ts'
import { roomService, type RoomItem } from '@/garden/room/roomService.ts'
import type { RewardsGlance } from '@/rewards/rewardService.ts'
import { useChanges } from '@/store/useChanges.ts'

type Places = {
  readonly placed: number
  /** The ids of the catalogue things that the user has, in the room or in storage. */
  readonly owned: ReadonlySet<string>
  readonly garden: GardenStatus | undefined
}

/** How the room and the garden are doing. What cannot be read is left out. */
export function usePlaces(state: Pick<RewardsGlance, 'stats'>): Places {
  const changes = useChanges('room_items')
  const [items, setItems] = useState<readonly RoomItem[]>([])
  const [garden, setGarden] = useState<GardenStatus>()

  useEffect(() => {
    roomService.list().then(setItems, () => undefined)
  }, [changes])

  useEffect(() => {
    let isWanted = true
    const showedUp = state.stats.activeDays.includes(dayKey())
    gardenService.status({ showedUp }).then(
      (status) => isWanted && setGarden(status),
      () => undefined,
    )
    return () => {
      isWanted = false
    }
  }, [state])

  const owned = useMemo(() => new Set(items.map((item) => item.item_id)), [items])
  return { placed: items.filter((item) => item.placed === 1).length, owned, garden }
}
