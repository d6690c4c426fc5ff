import { useNavigate } from 'react-router-dom'
import { countLabel } from '@/dates/dates.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Flower2, ShoppingBasket, Sparkles } from '@/ui/icons/icons.tsx'
import { BouquetMark } from '../../BouquetMark.tsx'
import { FlowerMark } from '../../FlowerMark.tsx'
import type { BasketVase } from '../../gardenService.ts'
import type { GardenPlant } from '../../model/growth.ts'
import { parseVaseId } from '../../model/vases.ts'
import { findRoomItem } from '../../room/roomCatalogue.ts'
import { speciesName } from '../gardenWords.ts'
import { PanelRow } from '../../shell/panel/PanelRow.tsx'
import { PanelSection } from '../../shell/panel/PanelSection.tsx'
import styles from '../../shell/panel/panels.module.css'

type BasketPanelProps = {
  /** Oldest first. */
  readonly vases: readonly BasketVase[]
  /** In bloom; each species has one row. */
  readonly ready: readonly GardenPlant[]
  readonly picking: ReadonlySet<string>
  readonly onPick: (plant: GardenPlant) => void
}

export function BasketPanel({ vases, ready, picking, onPick }: BasketPanelProps) {
  const bouquets = vases.length > 0 && (
    <PanelSection title="In your basket">
      <Vases vases={vases} />
    </PanelSection>
  )
  return (
    <div className={`column ${styles.panel}`}>
      <p className={`row caption ${styles.head}`}>
        <ShoppingBasket size={18} />
        {vases.length === 0 ? 'Your basket' : `${countLabel(vases.length, 'bouquet')} in your basket`}
      </p>
      {bouquets}
      {ready.length > 0 && (
        <PanelSection title="Ready to pick">
          <Flowers ready={ready} picking={picking} onPick={onPick} />
        </PanelSection>
      )}
      {!bouquets && (
        <EmptyState
          compact
          icon={Flower2}
          title={
            ready.length > 0
              ? 'Pick your first flower above. It waits here until you put it in a vase.'
              : 'When a flower blooms, pick it and it waits here, ready for a vase in your room. The plant blooms again later.'
          }
        />
      )}
      <p className={`caption ${styles.foot}`}>
        Picking never costs or earns coins. The plant stays and blooms again.
      </p>
    </div>
  )
}

function Flowers({ ready, picking, onPick }: Omit<BasketPanelProps, 'vases'>) {
  const kinds = [...new Set(ready.map(({ species }) => species))]
  return (
    <ul>
      {kinds.map((species) => {
        const plants = ready.filter((plant) => plant.species === species)
        return (
          <PanelRow
            key={species}
            icon={<FlowerMark species={species} />}
            title={
              <>
                {speciesName(species)}{' '}
                {plants.length > 1 && <span className={`caption ${styles.count}`}>×{plants.length}</span>}
              </>
            }
            text="In bloom. Pick it for a vase; the plant grows back."
          >
            <Button
              size="sm"
              disabled={plants.some(({ id }) => picking.has(id))}
              onClick={() => onPick(plants[0]!)}
            >
              Pick
            </Button>
          </PanelRow>
        )
      })}
    </ul>
  )
}

function Vases({ vases }: { readonly vases: readonly BasketVase[] }) {
  const navigate = useNavigate()
  const kinds = new Set(vases.map(({ item_id }) => item_id))
  return (
    <ul>
      {[...kinds].map((itemId) => {
        const [oldest, ...others] = vases.filter(({ item_id }) => item_id === itemId)
        const bouquet = findRoomItem(itemId)
        if (!bouquet) return null
        const isRare = parseVaseId(itemId)?.variant === 'rare'
        return (
          <PanelRow
            key={itemId}
            icon={<BouquetMark vaseId={itemId} />}
            title={
              <>
                {bouquet.name} {isRare && <Sparkles size={14} role="img" aria-label="Rare colour" />}
              </>
            }
            text={
              <>
                {others.length > 0 ? `${others.length + 1} in the basket` : 'In the basket'}
                <Button
                  size="sm"
                  onClick={() => void navigate(`/momentum/room?place=${encodeURIComponent(oldest!.id)}`)}
                >
                  Put in a vase in your room
                </Button>
              </>
            }
          />
        )
      })}
    </ul>
  )
}
