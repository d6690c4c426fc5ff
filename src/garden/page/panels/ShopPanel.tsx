/*
 * Lists what garden coins can buy, seed packs first and then land patches, with a note on how
 * coins are earned. All data comes in through props and no state is kept here, so a row changes
 * only when the parent passes new values. A seed pack is bought straight from its row, while the
 * land button only hands over to the choice of a place. Each land row works out its own state from
 * the patch's number and the next one for sale.
 */
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { Lock } from '@/ui/icons/icons.tsx'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import { FlowerMark } from '../../FlowerMark.tsx'
import { gardenLand, type LandPatch, type SeedPack, seedPacks } from '../../model/packs.ts'
import { type SeedCount, seedsOf } from '../gardenStore.ts'
import { savingsText } from '../gardenWords.ts'
import { PanelRow } from '../../shell/panel/PanelRow.tsx'
import { PanelSection } from '../../shell/panel/PanelSection.tsx'
import { PriceButton } from '../../shell/panel/PriceButton.tsx'
import styles from '../../shell/panel/panels.module.css'

type ShopPanelProps = {
  readonly seeds: readonly SeedCount[]
  /** Number of the patch that can be bought next. */
  readonly nextPatch: number
  /**
   * While false, the land button stays disabled whatever the balance.
   */
  readonly hasSite: boolean
  readonly balance: number
  /** Coins a day, lately. */
  readonly pace: number
  readonly busy: boolean
  readonly onBuySeeds: (pack: SeedPack) => void
  readonly onChooseLand: () => void
}

export function ShopPanel(props: ShopPanelProps) {
  const { seeds, balance, busy, onBuySeeds } = props
  return (
    <div className={`column ${styles.panel}`}>
      <PanelSection title="Seeds (3 per pack)">
        <ul>
          {seedPacks.map((pack) => {
            // Zero held leaves the plain description, so a pack never says "You have 0."
            const held = seedsOf(seeds, pack.species)
            return (
              <PanelRow
                key={pack.id}
                icon={<FlowerMark species={pack.species} />}
                title={pack.name}
                text={held > 0 ? `${pack.desc} You have ${held}.` : pack.desc}
              >
                <PriceButton
                  name={pack.name}
                  price={pack.price}
                  balance={balance}
                  disabled={busy}
                  onClick={() => onBuySeeds(pack)}
                />
              </PanelRow>
            )
          })}
        </ul>
      </PanelSection>
      <PanelSection title="Land (4 × 4 tiles each)">
        <ul>
          {gardenLand.map((patch) => (
            <LandRow key={patch.id} patch={patch} {...props} />
          ))}
        </ul>
      </PanelSection>
      <p className={`caption ${styles.foot}`}>
        <CoinMark size={16} /> Coins come from tasks, focus and habits, up to 60 a day. Seeds are small, land
        takes a few days.
      </p>
    </div>
  )
}

/**
 * A patch ends in one of four states, and the order of the tests matters. With nextPatch at 3 and
 * patches 1 to 4 available, 1 and 2 read "Yours", 3 shows its price and 4 reads "Later".
 */
function LandRow({
  patch,
  nextPatch,
  hasSite,
  balance,
  pace,
  busy,
  onChooseLand,
}: ShopPanelProps & { readonly patch: LandPatch }) {
  const { n, name, price, available, desc } = patch
  if (n < nextPatch)
    return (
      <PanelRow emoji="🌱" title={name} text="Part of your garden now.">
        <span className={`caption ${styles.state}`}>Yours</span>
      </PanelRow>
    )
  // Tested before the order of buying, so an unavailable patch says "Soon" even when it is the
  // next in line.
  if (!available)
    return (
      <PanelRow icon={Lock} title={name} text={desc}>
        <span className={`caption ${styles.state}`}>Soon</span>
      </PanelRow>
    )
  if (n > nextPatch)
    return (
      <PanelRow emoji="🪧" title={name} text="Buy the earlier patch first.">
        <span className={`caption ${styles.state}`}>Later</span>
      </PanelRow>
    )
  // Only the available patch whose number equals nextPatch gets here. The savings text and the bar
  // use the real balance, unlike the button.
  return (
    <PanelRow
      emoji="🪧"
      title={name}
      marked
      text={
        <>
          {savingsText(price, balance, pace)}
          <ProgressBar label={`Saved for ${name}`} value={balance} max={price} className={styles.saved} />
        </>
      }
    >
      <PriceButton
        name={name}
        price={price}
        // It only chooses where: the coins are spent in the garden.
        balance={price}
        disabled={busy || !hasSite}
        onClick={onChooseLand}
      />
    </PanelRow>
  )
}
