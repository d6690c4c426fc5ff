import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { minuteMs } from '@/dates/milliseconds.ts'
import { dayKey } from '@/dates/dates.ts'
import { rewardService } from '@/rewards/rewardService.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useRows } from '@/store/useRows.ts'
import { BookOpen, ShoppingBag, ShoppingBasket, Sprout } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { gardenSummary, isPickable, plantStatus } from '../model/growth.ts'
import { landExpansionSites, nextLandPatchNumber, ownedLandBlocks } from '../model/land.ts'
import { gardenLand } from '../model/packs.ts'
import { gardenSpecies } from '../model/species.ts'
import { sceneHour } from '../scene/sceneHour.ts'
import { saveGameSnapshot } from '../shell/gameSnapshots.ts'
import { GameShell, type GameTab } from '../shell/GameShell.tsx'
import { GardenNote } from './GardenNote.tsx'
import { createGardenPlay, type GardenTab } from './gardenPlay.ts'
import { gardenStore, seedsOf } from './gardenStore.ts'
import { GardenTools, LandBar } from './GardenTools.tsx'
import { gardenCoachSteps, statusLine } from './gardenWords.ts'
import { GardenAlmanac } from './panels/AlmanacPanel.tsx'
import { BasketPanel } from './panels/BasketPanel.tsx'
import { SeedsPanel } from './panels/SeedsPanel.tsx'
import { ShopPanel } from './panels/ShopPanel.tsx'
import { GardenScene } from './scene/GardenScene.tsx'
import { useGardenKeys } from './useGardenKeys.ts'
import { useGardenVisit } from './useGardenVisit.ts'

/** Coins a day, lately. */
function usePace(version: number): number {
  const [pace, setPace] = useState(0)
  useEffect(() => {
    let gone = false
    rewardService.getPace().then(
      (coins) => gone || setPace(coins),
      () => undefined,
    )
    return () => {
      gone = true
    }
  }, [version])
  return pace
}

/** Every plant as it is now, and where the garden can grow. */
function useGarden() {
  const now = useNow(minuteMs)
  const rows = useRows(gardenStore, (all) => all)
  // Each day brings a seed of its own.
  const day = dayKey(now)
  useEffect(() => void gardenStore.reload(), [day])
  const { plants, land } = rows
  const views = useMemo(
    () => plants.map((plant) => ({ plant, status: plantStatus(plant, now) })),
    [plants, now],
  )
  const ground = useMemo(() => {
    const blocks = ownedLandBlocks(land)
    const nextPatch = nextLandPatchNumber(land)
    const patch = gardenLand.find(({ n }) => n === nextPatch)
    return { blocks, nextPatch, patch, sites: patch?.available ? landExpansionSites(blocks) : [] }
  }, [land])
  return { ...rows, ...ground, now, views, summary: gardenSummary(plants, now) }
}

/** The garden as a place to be in: the scene, its tools and what stands beside it. */
export function CozyGardenPage() {
  const { balance, version } = useRewards()
  const { settings } = useSettings()
  const [play] = useState(createGardenPlay)
  const garden = useGarden()
  const pace = usePace(version)
  useGardenVisit(play)
  useGardenKeys(play)

  const capture = useRef<(() => string | null) | null>(null)
  // A layout effect ends while the scene still stands.
  useLayoutEffect(() => () => void saveGameSnapshot('garden', capture.current?.()), [])

  // The first view is composed for the land that there is.
  const isLoading = useStore(gardenStore.state, (state) => state.loading)
  const tab = useStore(play.state, (state) => state.tab)
  const tool = useStore(play.state, (state) => state.tool)
  const seed = useStore(play.state, (state) => state.seed)
  const site = useStore(play.state, (state) => state.site)
  const picking = useStore(play.state, (state) => state.picking)
  const busy = useStore(play.state, (state) => state.busy)

  const { now, views, summary, seeds, basket, blocks, sites, patch, nextPatch } = garden
  const today = garden.today[0]
  const ready = views
    .filter(({ plant, status }) => isPickable(plant, status.bloomed))
    .map(({ plant }) => plant)
  const hour = sceneHour({ now, workEnd: settings.calendar.workEnd, windDown: settings.wellness.windDown })

  const tabs: readonly GameTab<GardenTab>[] = [
    { id: 'seeds', label: 'Seeds', icon: Sprout, badge: today?.available ? 1 : 0 },
    { id: 'shop', label: 'Shop', icon: ShoppingBag },
    { id: 'almanac', label: 'Almanac', icon: BookOpen },
    { id: 'basket', label: 'Basket', icon: ShoppingBasket, badge: ready.length },
  ]
  const panels: Readonly<Record<GardenTab, () => React.ReactNode>> = {
    seeds: () =>
      today && (
        <SeedsPanel
          today={today}
          seeds={seeds}
          thirsty={summary.thirsty}
          planting={tool === 'plant' ? seed : null}
          busy={busy}
          onClaim={() => void play.claimSeed()}
          onWaterAll={play.waterAll}
          onPlant={play.chooseSeed}
          onShop={() => play.showTab('shop')}
        />
      ),
    shop: () => (
      <ShopPanel
        seeds={seeds}
        nextPatch={nextPatch}
        hasSite={sites.length > 0}
        balance={balance}
        pace={pace}
        busy={busy}
        onBuySeeds={(pack) => void play.buySeeds(pack)}
        onChooseLand={() => {
          play.chooseTool('water')
          play.chooseSite(sites[0] ?? null)
        }}
      />
    ),
    almanac: () => <GardenAlmanac views={views} />,
    basket: () => (
      <BasketPanel
        vases={basket}
        ready={ready}
        picking={picking}
        onPick={(plant) => void play.pickNext(plant)}
      />
    ),
  }

  return (
    <GameShell
      title="Your cozy garden"
      status={today && statusLine(summary)}
      pausedTitle="Your garden waits while you focus."
      offText="The cozy garden uses Momentum coins. Turn rewards on in Settings to play."
      coachId="garden"
      coach={gardenCoachSteps}
      note={<GardenNote />}
      stage={
        !isLoading && (
          <GardenScene
            play={play}
            views={views}
            blocks={blocks}
            sites={sites}
            hour={hour}
            captureRef={capture}
          />
        )
      }
      toolbar={
        site && patch ? (
          <LandBar play={play} patch={patch} balance={balance} />
        ) : (
          <GardenTools
            play={play}
            views={views}
            sunshine={today?.sunshine ?? 0}
            firstSeed={gardenSpecies.find(({ id }) => seedsOf(seeds, id) > 0)?.id}
          />
        )
      }
      tabs={tabs}
      tab={tab}
      onTab={play.showTab}
      side={today && panels[tab]()}
    />
  )
}
