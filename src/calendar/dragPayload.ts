import type { DragEvent } from 'react'
import { parseJson } from '@/platform/pageStorage.ts'

/** The one thing that can be dragged onto the calendar: a task or a goal step, by its id. */
export type CalendarDragPayload = { readonly type: 'task' | 'step'; readonly id: string }

const calendarDragType = 'application/x-pellmora'

export function startCalendarDrag(event: DragEvent, payload: CalendarDragPayload): void {
  event.dataTransfer.setData(calendarDragType, JSON.stringify(payload))
  event.dataTransfer.effectAllowed = 'move'
}

/** Text and files from elsewhere are none of the calendar's. */
const hasCalendarPayload = (event: DragEvent): boolean => event.dataTransfer.types.includes(calendarDragType)

/** Says that a drop is welcome here. Both the entering and each move over a target must say it. */
export function acceptsDrag(event: DragEvent): boolean {
  if (!hasCalendarPayload(event)) return false
  event.preventDefault()
  event.dataTransfer.dropEffect = 'move'
  return true
}

export function droppedPayload(event: DragEvent): CalendarDragPayload | null {
  if (!hasCalendarPayload(event)) return null
  event.preventDefault()
  const payload = parseJson(
    event.dataTransfer.getData(calendarDragType),
  ) as Partial<CalendarDragPayload> | null
  if (!payload || typeof payload.id !== 'string') return null
  return { type: payload.type === 'task' ? 'task' : 'step', id: payload.id }
}
