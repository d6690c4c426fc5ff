import { formatDuration } from '@/dates/dates.ts'

export type EstimateChoice = number | 'custom'

export const estimateChoices: readonly { readonly label: string; readonly value: EstimateChoice }[] = [
  { label: '15m', value: 15 },
  { label: '30m', value: 30 },
  { label: '45m', value: 45 },
  { label: '1h', value: 60 },
  { label: '2h', value: 120 },
  { label: 'Custom', value: 'custom' },
  { label: 'Not sure', value: 0 },
]

/** How a stored estimate reads. */
export const estimateLabels: readonly { readonly label: string; readonly value: number }[] = [
  { label: '15m', value: 15 },
  { label: '30m', value: 30 },
  { label: '45m', value: 45 },
  { label: '1h', value: 60 },
  { label: '2h', value: 120 },
  { label: '4h', value: 240 },
  { label: '1 day', value: 480 },
]

/** Empty without an estimate. */
export function formatEstimate(minutes: number | null | undefined): string {
  const whole = Number(minutes)
  if (!(whole > 0)) return ''
  return estimateLabels.find(({ value }) => value === whole)?.label ?? formatDuration(whole)
}

export function resolveEstimateMinutes(
  choice: EstimateChoice | null | undefined,
  customText: string,
): number {
  if (choice === 'custom') return Math.max(0, Math.round(Number(customText) || 0))
  return typeof choice === 'number' ? choice : 0
}
