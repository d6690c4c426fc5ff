import { BookOpen } from '@/ui/icons/icons.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { FlowerMark } from '../../FlowerMark.tsx'
import { type GardenSpecies, gardenSpecies, tierLabels } from '../../model/species.ts'
import type { PlantView } from '../gardenWords.ts'
import { PanelRow } from '../../shell/panel/PanelRow.tsx'
import styles from '../../shell/panel/panels.module.css'

type Found = 'found' | 'growing' | 'unknown'

function foundOf(species: GardenSpecies, views: readonly PlantView[]): Found {
  const own = views.filter(({ plant }) => plant.species === species.id)
  // A picked flower was in bloom.
  if (own.some(({ plant, status }) => status.bloomed || Number(plant.gathered) > 0)) return 'found'
  return own.length > 0 ? 'growing' : 'unknown'
}

/** One page for each species, told once one of its plants has bloomed. */
export function GardenAlmanac({ views }: { readonly views: readonly PlantView[] }) {
  const pages = gardenSpecies.map((species) => ({ species, found: foundOf(species, views) }))
  const count = pages.filter(({ found }) => found === 'found').length
  return (
    <div className={`column ${styles.panel}`}>
      <p className={`row caption ${styles.head}`}>
        <BookOpen size={18} />
        {count} of {gardenSpecies.length} found
      </p>
      <ul>
        {pages.map(({ species, found }) => (
          <AlmanacPage key={species.id} species={species} found={found} />
        ))}
      </ul>
      <p className={`caption ${styles.foot}`}>More flowers arrive in later updates.</p>
    </div>
  )
}

function AlmanacPage({ species, found }: { readonly species: GardenSpecies; readonly found: Found }) {
  const { id, name, fact, tier } = species
  const pill = <Pill>{tierLabels[tier]}</Pill>
  if (found === 'unknown')
    return (
      <PanelRow
        icon={<span aria-hidden="true">?</span>}
        title="Not found yet"
        text={`${tierLabels[tier]}. Grow one to learn its story.`}
      >
        {pill}
      </PanelRow>
    )
  return (
    <PanelRow
      icon={<FlowerMark species={id} muted={found !== 'found'} />}
      title={name}
      text={found === 'found' ? fact : 'Growing now. Its page fills in when it blooms.'}
    >
      {pill}
    </PanelRow>
  )
}
