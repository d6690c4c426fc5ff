/*
 * Lists what is owned but not placed, one row for each kind, with bouquets from the garden in a
 * section of their own. Pressing Place hands one stored row to onPlace, and the panel itself
 * changes nothing. With nothing in storage it points to the shop instead.
 */
import { BouquetMark } from '@/garden/BouquetMark.tsx'
import { PanelSection } from '@/garden/shell/panel/PanelSection.tsx'
import { PanelRow } from '@/garden/shell/panel/PanelRow.tsx'
import styles from '@/garden/shell/panel/panels.module.css'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Sparkles } from '@/ui/icons/icons.tsx'
import type { RoomItem } from '../roomService.ts'
import type { StoredThings } from './roomThings.ts'

type ThingsPanelProps = {
  readonly stored: readonly StoredThings[]
  /**
   * The row in the hand. It stays in storage until its place is saved, so its kind is still listed
   * here and can be marked.
   */
  readonly placingId: string | undefined
  readonly onPlace: (row: RoomItem) => void
  readonly onShop: () => void
}

/** What waits in storage. */
export function ThingsPanel({ stored, placingId, onPlace, onShop }: ThingsPanelProps) {
  const bought = stored.filter(({ item }) => !item.fromGarden)
  const picked = stored.filter(({ item }) => item.fromGarden)
  // Draws one group. The mark looks at all rows of a kind, since the one in the hand may be the
  // newest, taken up after a purchase, while the button offers the oldest. The first row is there
  // because StoredThings never holds an empty list.
  const list = (things: readonly StoredThings[]) => (
    <ul>
      {things.map(({ item, rows }) => (
        <PanelRow
          key={item.id}
          {...(item.fromGarden ? { icon: <BouquetMark vaseId={item.id} /> } : { emoji: item.emoji })}
          title={item.name}
          text={rows.length > 1 ? `${rows.length} in storage` : 'In storage'}
          marked={rows.some(({ id }) => id === placingId)}
        >
          <Button size="sm" onClick={() => onPlace(rows[0]!)}>
            Place<span className="visually-hidden"> {item.name}</span>
          </Button>
        </PanelRow>
      ))}
    </ul>
  )
  return (
    <div className={`column ${styles.panel}`}>
      {stored.length === 0 && (
        <EmptyState
          compact
          icon={Sparkles}
          title="Everything you own is in the room. New things you buy wait here until you place them."
          action={<Button onClick={onShop}>Browse the shop</Button>}
        />
      )}
      {bought.length > 0 && list(bought)}
      {picked.length > 0 && <PanelSection title="From your garden">{list(picked)}</PanelSection>}
      {stored.length > 0 && (
        <p className={`caption ${styles.foot}`}>
          Tip: click anything in the room to move, turn or put it away.
        </p>
      )}
    </div>
  )
}
