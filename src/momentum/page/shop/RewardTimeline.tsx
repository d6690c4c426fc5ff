import { useLayoutEffect, useRef, type CSSProperties } from 'react'
import { daysToAfford } from '@/garden/shop/savings.ts'
import { shopCatalogue, type ShopItem } from '@/garden/shop/shop.ts'
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { streakFreezeId } from '@/rewards/ledger/streakFreezes.ts'
import { rewardRules } from '@/rewards/rules/rewardRules.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { Gift } from '@/ui/icons/icons.tsx'
import { SectionHeading } from '../PageSection.tsx'
import { daysWord } from '../words.ts'
import styles from './RewardTimeline.module.css'
import { timelineFill } from './timelineFill.ts'

type RewardTimelineProps = {
  readonly balance: number
  readonly pace: number | undefined
  /** The ids of what the user has. The room's own shop sells a second chair. */
  readonly owned: ReadonlySet<string>
  /** Streak freezes held. */
  readonly freezes: number
  readonly onBuy: (item: ShopItem) => void
  /** Something is being claimed or bought. */
  readonly busy: boolean
}

const stops = shopCatalogue.toSorted((a, b) => a.price - b.price)
const prices = stops.map(({ price }) => price)

const hues: Readonly<Record<string, string>> = {
  Momentum: 'blue',
  'Cozy room': 'amber',
  'Cozy garden': 'green',
  'Virtual garden': 'green',
  'Diary stickers': 'violet',
}

/** What stands in place of a button for things that are not for sale yet. */
function laterText({ price }: ShopItem, balance: number, pace: number | undefined): string {
  if (balance >= price) return 'Affordable now'
  const days = daysToAfford(price, balance, pace)
  return days ? `About ${daysWord(days)}` : `${price - balance} to go`
}

export function RewardTimeline({ balance, pace, owned, freezes, onBuy, busy }: RewardTimelineProps) {
  const line = useRef<HTMLDivElement>(null)
  // What comes next stands in view when the page opens.
  useLayoutEffect(() => {
    const next = line.current?.querySelector<HTMLElement>('li:not([data-reached])')
    if (next) line.current!.scrollLeft = next.offsetLeft - line.current!.clientWidth * 0.6
  }, [])

  return (
    <Card as="section" padding="lg" aria-label="Reward timeline" className={styles.card}>
      <SectionHeading
        icon={Gift}
        title="Reward timeline"
        note="Small things every day or two, big ones in a week or more"
      />
      <div ref={line} className={styles.scroll} tabIndex={0} role="group" aria-label="Rewards by price">
        <ol className={styles.stops} style={{ '--fill': timelineFill(prices, balance) } as CSSProperties}>
          {stops.map((item) => {
            const isReached = balance >= item.price
            const isOwned =
              owned.has(item.id) || (item.id === streakFreezeId && freezes >= rewardRules.freeze.maxHeld)
            return (
              <li
                key={item.id}
                className={styles.stop}
                data-hue={hues[item.where]}
                data-reached={isReached || undefined}
                data-live={item.available || undefined}
                title={item.desc}
              >
                <span className={`centred ${styles.dot}`}>
                  <EmojiIcon e={item.emoji} size={20} />
                </span>
                <b className="name">{item.name}</b>
                <span className={`row ${styles.price}`}>
                  <CoinMark size={15} />
                  {item.price}
                </span>
                <span className="caption">{item.where}</span>
                {isOwned ? (
                  <span className={`caption ${styles.later}`}>Yours</span>
                ) : item.available ? (
                  <Button
                    variant="soft"
                    size="sm"
                    disabled={!isReached || busy}
                    data-once
                    onClick={() => onBuy(item)}
                    className={styles.action}
                  >
                    {isReached ? 'Buy' : `${item.price - balance} to go`}
                  </Button>
                ) : (
                  <span className={`caption ${styles.later}`}>
                    {laterText(item, balance, pace)}
                    <Pill>Soon</Pill>
                  </span>
                )}
              </li>
            )
          })}
        </ol>
      </div>
      <p className={`caption ${styles.note}`}>
        Cozy room items are live: buying one puts it in your room&apos;s storage. Garden seed packs are live
        too and land in your garden&apos;s pouch. The rest of the garden and the Diary stickers open as they
        arrive.
      </p>
    </Card>
  )
}
