/*
 * Shows a price as a button that is off while the coins don't reach, with the shortfall in its
 * title. A balance equal to the price is enough.
 */
import { CoinMark } from '@/rewards/emblems/CoinMark.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { priceTitle } from './priceTitle.ts'

type PriceButtonProps = {
  /** What is bought, for those who don't see its row. */
  readonly name: string
  readonly price: number
  readonly balance: number
  /**
   * A reason other than the coins; the balance is compared here anyway.
   */
  readonly disabled: boolean
  readonly onClick: () => void
}

export const PriceButton = ({ name, price, balance, disabled, onClick }: PriceButtonProps) => (
  <Button
    size="sm"
    icon={<CoinMark size={16} />}
    title={priceTitle(price, balance)}
    disabled={disabled || balance < price}
    data-once
    onClick={onClick}
  >
    {price}
    <span className="visually-hidden"> coins for {name}</span>
  </Button>
)
