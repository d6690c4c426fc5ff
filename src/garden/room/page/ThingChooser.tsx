import { findRoomItem } from '../roomCatalogue.ts'
import type { RoomItem } from '../roomService.ts'

type ThingChooserProps = {
  /** What stands in the room. */
  readonly things: readonly RoomItem[]
  readonly selectedId: string | null
  readonly onSelect: (rowId: string | null) => void
}

/** Selects what stands in the room for those who don't click it. The scene and the toolbar show what is chosen. */
export const ThingChooser = ({ things, selectedId, onSelect }: ThingChooserProps) => (
  <select
    className="visually-hidden"
    aria-label="Choose a thing in the room"
    value={selectedId ?? ''}
    onFocus={() => !selectedId && onSelect(things[0]?.id ?? null)}
    onChange={(event) => onSelect(event.target.value || null)}
  >
    <option value="">Nothing</option>
    {things.map(({ id, item_id }) => (
      <option key={id} value={id}>
        {findRoomItem(item_id)?.name}
      </option>
    ))}
  </select>
)
