import { useEffect, useState } from 'react'
import { dayKey } from '@/dates/dates.ts'
import { gardenService, type GardenStatus } from '@/garden/gardenService.ts'
import { roomService } from '@/garden/room/roomService.ts'
import type { RewardsGlance } from '@/rewards/rewardService.ts'
import { useChanges } from '@/store/useChanges.ts'

type Places = { readonly placed: number; readonly garden: GardenStatus | undefined }

/** How the room and the garden are doing. What cannot be read is left out. */
export function usePlaces(state: Pick<RewardsGlance, 'stats'>): Places {
  const changes = useChanges('room_items')
  const [placed, setPlaced] = useState(0)
  const [garden, setGarden] = useState<GardenStatus>()

  useEffect(() => {
    roomService.list().then(
      (items) => setPlaced(items.filter((item) => item.placed === 1).length),
      () => undefined,
    )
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

  return { placed, garden }
}
