/** The button that Enter presses. */
export const mainAction = {
  mark: { 'data-main-action': '' },
  selector: '[data-main-action]',
} as const

/** The numbered rows that the digits press. */
export const pickRow = {
  mark: (number: number) => ({ 'data-pick-row': number }),
  any: '[data-pick-row]',
  of: (digit: string) => `[data-pick-row="${digit}"]`,
} as const
