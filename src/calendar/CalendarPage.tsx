import { ComingLater } from '@/frame/ComingLater.tsx'

export function CalendarPage() {
  return <ComingLater id="calendar" />
}
