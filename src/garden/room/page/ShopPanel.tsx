/*
 * Lists what coins can buy for the room, with a price button on each row, and passes a press on to
 * onBuy. What is owned is counted from the rows on every render, so a purchase shows here once the
 * new rows arrive. The second room is the exception among the goods: it can be owned only once.
 */
import { PanelRow } from '@/garden/shell/panel/PanelRow.tsx'
import { PriceButton } from '@/garden/shell/panel/PriceButton.tsx'
import styles from '@/garden/shell/panel/panels.module.css'
import { secondRoomId } from '@/rewards/reconcile/ownedOnce.ts'
import { roomShopItems, type RoomCatalogueItem } from '../roomCatalogue.ts'
import type { RoomItem } from '../roomService.ts'

type ShopPanelProps = {
  readonly rows: readonly RoomItem[]
  readonly balance: number
  /**
   * Disables every price button, not just that of the thing being bought.
   */
  readonly busy: boolean
  readonly onBuy: (item: RoomCatalogueItem) => void
}

export function ShopPanel({ rows, balance, busy, onBuy }: ShopPanelProps) {
  return (
    <div className={`column ${styles.panel}`}>
      <ul>
        {roomShopItems.map((item) => {
          const { id, name, emoji, desc, price } = item
          const isUpgrade = id === secondRoomId
          // Counts placed and stored rows alike. Two lamps, one of them standing in the room, read
          // as "You have 2."
          const owned = rows.filter((row) => row.item_id === id).length
          return (
            <PanelRow
              key={id}
              emoji={emoji}
              title={name}
              text={owned > 0 && !isUpgrade ? `${desc} You have ${owned}.` : desc}
              marked={isUpgrade}
            >
              {isUpgrade && owned > 0 ? (
                <span className={`caption ${styles.state}`}>Yours</span>
              ) : (
                <PriceButton
                  name={name}
                  price={price}
                  balance={balance}
                  disabled={busy}
                  onClick={() => onBuy(item)}
                />
              )}
            </PanelRow>
          )
        })}
      </ul>
      <p className={`caption ${styles.foot}`}>
        Coins come from tasks, focus and habits, up to 60 a day. Small things take a day or two, big ones a
        week or more.
      </p>
    </div>
  )
}
