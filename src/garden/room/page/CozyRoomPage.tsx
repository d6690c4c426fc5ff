import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { useStore } from 'zustand'
import { minuteMs } from '@/dates/milliseconds.ts'
import { accentColour } from '@/garden/scene/accentColour.ts'
import { saveGameSnapshot } from '@/garden/shell/gameSnapshots.ts'
import { GameShell, type GameTab } from '@/garden/shell/GameShell.tsx'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { sceneHour } from '@/garden/scene/sceneHour.ts'
import { Armchair, ShoppingBag } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { findRoomItem } from '../roomCatalogue.ts'
import { RoomScene } from '../scene/RoomScene.tsx'
import { createRoomPlay, verdictOf, type RoomPlay, type RoomTab } from './roomPlay.ts'
import { createRoomStore } from './roomStore.ts'
import { isExpanded, placedThings, roomStatus, storedThings } from './roomThings.ts'
import { RoomToolbar } from './RoomToolbar.tsx'
import { ShopPanel } from './ShopPanel.tsx'
import { ThingChooser } from './ThingChooser.tsx'
import { ThingsPanel } from './ThingsPanel.tsx'
import { useRoomKeys } from './useRoomKeys.ts'

/** Takes up the thing that the address names, such as flowers from the garden's basket. */
function usePlaceQuery(play: RoomPlay, isLoaded: boolean): void {
  const [query, setQuery] = useSearchParams()
  const wanted = query.get('place')
  useEffect(() => {
    if (!isLoaded || wanted === null) return
    void play.placeRow(wanted)
    setQuery({}, { replace: true })
  }, [play, isLoaded, wanted, setQuery])
}

/** A small room to furnish with what coins have bought and the garden has grown. */
export function CozyRoomPage() {
  const { balance } = useRewards()
  const { settings } = useSettings()
  const [store] = useState(createRoomStore)
  const [play] = useState(() => createRoomPlay(store))
  const rows = useRows(store, ({ items }) => items)
  const isLoading = useStore(store.state, ({ loading }) => loading)
  const hasFailed = useStore(store.state, ({ error }) => Boolean(error))
  const { tab, selectedId, placing, busy } = useStore(play.state)
  const [accent] = useState(accentColour)
  const now = useNow(minuteMs)
  useRoomKeys(play)
  usePlaceQuery(play, !isLoading && !hasFailed)

  const capture = useRef<(() => string | null) | null>(null)
  // A layout effect ends while the scene still stands.
  useLayoutEffect(() => () => void saveGameSnapshot('room', capture.current?.()), [])

  const stored = storedThings(rows)
  const standing = placedThings(rows).filter((row) => findRoomItem(row.item_id))
  const verdict = placing && verdictOf(placing, rows)
  const selectedRow = standing.find(({ id }) => id === selectedId)
  const item = placing?.item ?? (selectedRow && findRoomItem(selectedRow.item_id))

  const tabs: readonly GameTab<RoomTab>[] = [
    {
      id: 'things',
      label: 'Your things',
      icon: Armchair,
      badge: stored.reduce((count, things) => count + things.rows.length, 0),
    },
    { id: 'shop', label: 'Shop', icon: ShoppingBag },
  ]
  return (
    <GameShell
      title="Your cozy room"
      status={isLoading ? '' : roomStatus(rows)}
      pausedTitle="Your room waits while you focus."
      offText="The cozy room uses Momentum coins. Turn rewards on in Settings to play."
      // The camera is at home in a room whose size is known.
      stage={
        !isLoading && (
          <>
            <RoomScene
              captureRef={capture}
              rows={rows}
              expanded={isExpanded(rows)}
              hour={sceneHour({
                now,
                workEnd: settings.calendar.workEnd,
                windDown: settings.wellness.windDown,
              })}
              accent={accent}
              mode={placing ? 'placing' : 'idle'}
              ghost={placing && verdict && { ...placing, itemId: placing.item.id, ok: verdict.ok }}
              selectedId={selectedId}
              onFloorMove={play.follow}
              onFloorClick={play.place}
              onPick={play.select}
            />
            {!placing && <ThingChooser things={standing} selectedId={selectedId} onSelect={play.select} />}
          </>
        )
      }
      toolbar={item && <RoomToolbar play={play} item={item} verdict={verdict} />}
      tabs={tabs}
      tab={tab}
      onTab={play.showTab}
      side={
        tab === 'shop' ? (
          <ShopPanel rows={rows} balance={balance} busy={busy} onBuy={play.buy} />
        ) : (
          <ThingsPanel
            stored={stored}
            placingId={placing?.rowId}
            onPlace={play.startPlacing}
            onShop={() => play.showTab('shop')}
          />
        )
      }
    />
  )
}
