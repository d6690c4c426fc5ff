/*
 * Shows the buttons for the one thing in the room that is held or selected, and hands each press
 * to the RoomPlay it was given. The verdict decides between two sets of buttons: with one, the
 * thing is being placed and can be turned, set down or cancelled; with null, it stands in the room
 * and can be moved, turned, put away or let go. The toolbar keeps no state of its own beyond a ref
 * for the focus.
 */
import { useEffect, useRef, type ReactNode } from 'react'
import { BouquetMark } from '@/garden/BouquetMark.tsx'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Archive, Check, Move, RotateCw, X } from '@/ui/icons/icons.tsx'
import type { RoomThing } from '../roomCatalogue.ts'
import type { Verdict } from '../roomPlacement.ts'
import type { RoomPlay } from './roomPlay.ts'
import styles from './RoomToolbar.module.css'

type RoomToolbarProps = {
  readonly play: RoomPlay
  /** The thing that is being placed or is selected. */
  readonly item: RoomThing
  /** Whether it may stand where it is held; null when it is only selected. */
  readonly verdict: Verdict | null
}

export function RoomToolbar({ play, item, verdict }: RoomToolbarProps) {
  const bar = useRef<HTMLDivElement>(null)
  // A refused spot still has a verdict, so this stays true while the thing is held over a place
  // where it can't go.
  const isPlacing = verdict !== null
  // The keys of a thing that has been taken up go to the room, not to the button that began it.
  useEffect(() => {
    // The bar takes focus from code though its tabIndex of -1 keeps it out of the tab order. It is
    // no button, so useRoomKeys lets Enter and the arrows through to the held thing.
    if (isPlacing) bar.current?.focus({ preventScroll: true })
  }, [isPlacing])
  // False for a thing on a wall, which React draws as nothing: its rot names the wall it hangs on,
  // so there is no quarter turn to offer.
  const rotate = item.layer !== 'wall' && (
    <Button size="sm" icon={RotateCw} aria-keyshortcuts="R" iconAfter={<Key name="R" />} onClick={play.turn}>
      Rotate
    </Button>
  )
  return (
    <div
      ref={bar}
      role="toolbar"
      tabIndex={-1}
      aria-label={isPlacing ? 'Placing' : item.name}
      className={`row ${styles.bar}`}
      onPointerEnter={play.goBack}
    >
      {isPlacing ? (
        <>
          <Hint verdict={verdict} />
          {rotate}
          <Button
            size="sm"
            variant="primary"
            icon={Check}
            aria-keyshortcuts="Enter"
            iconAfter={<Key name="Enter" className={styles.onAccent} />}
            disabled={!verdict.ok}
            onClick={play.place}
          >
            Place here
          </Button>
          <Button size="sm" variant="quiet" onClick={play.stop}>
            Cancel
          </Button>
        </>
      ) : (
        <>
          <span className={`inline ${styles.name}`}>
            {item.fromGarden ? (
              <BouquetMark vaseId={item.id} size={20} />
            ) : (
              <EmojiIcon e={item.emoji} size={20} />
            )}
            {item.name}
          </span>
          <Button size="sm" icon={Move} onClick={play.moveSelected}>
            Move
          </Button>
          {rotate}
          <Button size="sm" icon={Archive} onClick={play.putAway}>
            Put away
          </Button>
          <IconButton size="sm" label="Deselect" icon={X} tooltipSide="top" onClick={play.stop} />
        </>
      )}
    </div>
  )
}

/** The key that does the same; not a part of the button's name. */
const Key = ({ name, className }: { readonly name: string; readonly className?: string | undefined }) => (
  <span aria-hidden="true">
    <Kbd keys={[name]} className={className} />
  </span>
)

/**
 * The span stays mounted while only its text changes, so that a screen reader can announce each
 * new reason politely.
 */
const Hint = ({ verdict }: { readonly verdict: Verdict }): ReactNode => (
  <span aria-live="polite" className={verdict.ok ? styles.hint : styles.warning}>
    {verdict.ok ? 'Click a spot to place it.' : verdict.reason}
  </span>
)
