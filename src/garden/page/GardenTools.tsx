import { useStore } from 'zustand'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Droplets, Flower2, Sprout, Sun, X } from '@/ui/icons/icons.tsx'
import type { IconComponent } from '@/ui/icons/icons.tsx'
import type { LandPatch } from '../model/packs.ts'
import { priceTitle } from '../shell/panel/priceTitle.ts'
import type { GardenPlay } from './gardenPlay.ts'
import { type GardenTool, type PlantView, plantHint, speciesName, toolHint } from './gardenWords.ts'
import styles from './GardenTools.module.css'

export const toolOrder: readonly GardenTool[] = ['water', 'sun', 'plant', 'pick']
const toolIcons: Readonly<Record<GardenTool, IconComponent>> = {
  water: Droplets,
  sun: Sun,
  plant: Sprout,
  pick: Flower2,
}
const toolNames: Readonly<Record<GardenTool, string>> = {
  water: 'Water',
  sun: 'Sunshine',
  plant: 'Plant',
  pick: 'Pick',
}

type GardenToolsProps = {
  readonly play: GardenPlay
  readonly views: readonly PlantView[]
  readonly sunshine: number
  readonly firstSeed: string | undefined
}

export function GardenTools({ play, views, sunshine, firstSeed }: GardenToolsProps) {
  const tool = useStore(play.state, (state) => state.tool)
  const seed = useStore(play.state, (state) => state.seed)
  const choose = (id: GardenTool) => (id === 'plant' ? play.choosePlanting(firstSeed) : play.chooseTool(id))
  return (
    <div role="toolbar" aria-label="Garden tools" className={`column ${styles.bar}`}>
      <div className={styles.tools}>
        {toolOrder.map((id, index) => {
          const Icon = toolIcons[id]
          const label = id === 'plant' && tool === 'plant' && seed ? speciesName(seed) : toolNames[id]
          return (
            <button
              key={id}
              type="button"
              className={`column pressable ${styles.tool}`}
              aria-pressed={tool === id}
              title={`${label} (${index + 1})`}
              onClick={() => choose(id)}
            >
              <Icon size={20} />
              <span>{label}</span>
              {id === 'sun' && sunshine > 0 && <span className={styles.drops}>{sunshine}</span>}
              <kbd aria-hidden="true">{index + 1}</kbd>
            </button>
          )
        })}
      </div>
      <Hint play={play} views={views} otherwise={toolHint(tool, sunshine, seed)} />
    </div>
  )
}

type HintProps = Pick<GardenToolsProps, 'play' | 'views'> & { readonly otherwise: string }

function Hint({ play, views, otherwise }: HintProps) {
  const hover = useStore(play.state, (state) => state.hover)
  const view = hover && views.find(({ plant }) => plant.x === hover.x && plant.z === hover.z)
  return <p className={`caption ${styles.hint}`}>{view ? plantHint(view) : otherwise}</p>
}

type LandBarProps = {
  readonly play: GardenPlay
  readonly patch: LandPatch
  readonly balance: number
}

/** Takes the place of the tools while a side for new land is chosen. */
export function LandBar({ play, patch, balance }: LandBarProps) {
  const site = useStore(play.state, (state) => state.site)
  const busy = useStore(play.state, (state) => state.busy)
  if (!site) return null
  return (
    <div role="toolbar" aria-label="Buy land" className={`column ${styles.bar}`}>
      <p className={`name ${styles.land}`}>
        {patch.name} on the {site.side} side
      </p>
      <div className={styles.actions}>
        <Button
          variant="primary"
          icon={<CoinMark size={16} />}
          title={priceTitle(patch.price, balance)}
          disabled={busy || balance < patch.price}
          onClick={() => void play.buyLand(patch, site)}
        >
          Buy for {patch.price}
        </Button>
        <Button variant="quiet" icon={X} onClick={() => play.chooseSite(null)}>
          Cancel
        </Button>
      </div>
    </div>
  )
}
