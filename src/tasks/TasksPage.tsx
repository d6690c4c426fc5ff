import { ComingLater } from '@/frame/ComingLater.tsx'

export function TasksPage() {
  return <ComingLater id="tasks" />
}
