/*
 * Draws the icon for a calendar item's kind, from a fixed table or, for habits, as a fully grown
 * sprout.
 */
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import {
  Bell,
  CalendarDays,
  CheckSquare,
  Flag,
  Footprints,
  Moon,
  MoreHorizontal,
  Target,
  type IconComponent,
} from '@/ui/icons/icons.tsx'
import type { CalendarItemKind } from '../days/calendarItem.ts'

/**
 * The record type demands an entry for each kind but habits, so a new kind fails to compile until
 * it has an icon.
 */
const icons: Readonly<Record<Exclude<CalendarItemKind, 'habits'>, IconComponent>> = {
  task: CheckSquare,
  due: Bell,
  event: CalendarDays,
  milestone: Flag,
  target: Target,
  step: Footprints,
  rest: Moon,
  more: MoreHorizontal,
}

export function CalendarItemKindIcon({
  item,
  size = 14,
}: {
  readonly item: { readonly kind: CalendarItemKind }
  readonly size?: number
}) {
  // Returning here also narrows the kind, which the lookup below needs.
  if (item.kind === 'habits') return <SproutIcon size={size} progress={1} />
  const Icon = icons[item.kind]
  return <Icon size={size} strokeWidth={2} aria-hidden />
}
