import type { CalendarDragPayload } from './dragPayload.ts'

export type PlanListItemProps = {
  readonly payload: CalendarDragPayload
  readonly title: string
  readonly meta: string
  readonly color?: string | null
  readonly emoji?: string | null
  readonly late?: boolean
  readonly minutes: number
  readonly onFindTime: (payload: CalendarDragPayload) => void
}

export function PlanListItem(_props: PlanListItemProps) {
  return null
}
