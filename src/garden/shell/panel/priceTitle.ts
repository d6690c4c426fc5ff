/*
 * Words the shortfall, price minus balance, or else the offer.
 */
import { countLabel } from '@/dates/dates.ts'

export const priceTitle = (price: number, balance: number): string =>
  balance < price ? `${countLabel(price - balance, 'more coin')} needed` : `Buy for ${price} coins`
