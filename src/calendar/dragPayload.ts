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
export const hasCalendarPayload = (event: DragEvent): boolean =>
  event.dataTransfer.types.includes(calendarDragType)

export function droppedPayload(event: DragEvent): CalendarDragPayload | null {
  const payload = parseJson(
    event.dataTransfer.getData(calendarDragType),
  ) as Partial<CalendarDragPayload> | null
  if (!payload || typeof payload.id !== 'string') return null
  return { type: payload.type === 'task' ? 'task' : 'step', id: payload.id }
}
