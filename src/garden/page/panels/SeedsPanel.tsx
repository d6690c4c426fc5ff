import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Check, Droplets, Gift, Sprout, Sun } from '@/ui/icons/icons.tsx'
import { classes } from '@/ui/page/classes.ts'
import { FlowerMark } from '../../FlowerMark.tsx'
import { gardenTiming } from '../../model/growth.ts'
import { bloomSpanText } from '../../model/packs.ts'
import { gardenSpecies } from '../../model/species.ts'
import { type GardenToday, type SeedCount, seedsOf } from '../gardenStore.ts'
import { speciesWord } from '../gardenWords.ts'
import { PanelRow } from '../../shell/panel/PanelRow.tsx'
import { PanelSection } from '../../shell/panel/PanelSection.tsx'
import styles from '../../shell/panel/panels.module.css'

type SeedsPanelProps = {
  readonly today: GardenToday
  readonly seeds: readonly SeedCount[]
  readonly thirsty: number
  /** The species in hand while the planting tool is on. */
  readonly planting: string | null
  readonly busy: boolean
  readonly onClaim: () => void
  readonly onWaterAll: () => void
  readonly onPlant: (species: string) => void
  readonly onShop: () => void
}

export function SeedsPanel({ today, seeds, thirsty, planting, busy, ...on }: SeedsPanelProps) {
  const pouch = gardenSpecies.filter(({ id }) => seedsOf(seeds, id) > 0)
  return (
    <div className={`column ${styles.panel}`}>
      <SeedOfTheDay today={today} busy={busy} onClaim={on.onClaim} />
      <Sunshine held={today.sunshine} />
      {thirsty > 0 && (
        <Button icon={Droplets} onClick={on.onWaterAll}>
          Water everything
        </Button>
      )}
      <PanelSection title="Seed pouch">
        {pouch.length === 0 ? (
          <EmptyState
            compact
            icon={Sprout}
            title="Your pouch is empty. Daily seeds are free; more are in the shop."
            action={<Button onClick={on.onShop}>Browse the shop</Button>}
          />
        ) : (
          <ul>
            {pouch.map(({ id, name, growHours }) => (
              <PanelRow
                key={id}
                icon={<FlowerMark species={id} />}
                title={
                  <>
                    {name} <span className={`caption ${styles.count}`}>×{seedsOf(seeds, id)}</span>
                  </>
                }
                text={`Blooms about ${bloomSpanText(growHours)} after planting.`}
                marked={planting === id}
              >
                <Button size="sm" aria-pressed={planting === id} onClick={() => on.onPlant(id)}>
                  Plant<span className="visually-hidden"> {name}</span>
                </Button>
              </PanelRow>
            ))}
          </ul>
        )}
      </PanelSection>
      <p className={`caption ${styles.foot}`}>
        Plants never die. If you are away they simply wait, and a little water gets them going again.
      </p>
    </div>
  )
}

type SeedOfTheDayProps = {
  readonly today: GardenToday
  readonly busy: boolean
  readonly onClaim: () => void
}

function SeedOfTheDay({ today, busy, onClaim }: SeedOfTheDayProps) {
  if (today.available)
    return (
      <ul>
        <PanelRow
          icon={Gift}
          title="Today's seed"
          text={`For showing up today. One ${speciesWord(today.species)} seed.`}
          marked
        >
          <Button size="sm" variant="primary" disabled={busy} onClick={onClaim}>
            Claim
          </Button>
        </PanelRow>
      </ul>
    )
  return (
    <ul>
      {today.claimed ? (
        <PanelRow
          icon={Check}
          title="Today's seed is in your pouch"
          text="A new surprise tomorrow, if you show up."
        />
      ) : (
        <PanelRow
          icon={Gift}
          title="A seed for showing up"
          text="Finish a task, focus 5 minutes or check in a habit, and a surprise seed waits here."
        />
      )}
    </ul>
  )
}

const Sunshine = ({ held }: { readonly held: number }) => (
  <div className={`column caption ${styles.sunshine}`}>
    <div role="img" aria-label={`${held} sunshine`}>
      {Array.from({ length: gardenTiming.sunshineHeld }, (_, drop) => (
        <Sun key={drop} size={20} className={classes(styles.drop, drop < held && styles.held)} />
      ))}
    </div>
    <p>
      {held > 0
        ? 'Sunshine from your focus. Each drop gives one plant 3 hours of growth.'
        : 'Each focus session of 10+ minutes brings a drop of sunshine.'}
    </p>
  </div>
)
