import type { CalendarOccurrence } from './recurrence.ts'

export type EditorKind = 'event' | 'task' | 'rest'

/** What the editor hands over to be written. */
export type ItemValues = {
  readonly kind: EditorKind
  readonly title: string
  readonly start: Date
  readonly end: Date
  readonly allDay: boolean
  /** Whole minutes from start to end. */
  readonly minutes: number
  readonly place: string
  readonly color: string
  /** Empty for none. */
  readonly repeat: string
  readonly notes: string
}

export type NewItemInitial = {
  readonly start: Date
  readonly end?: Date | undefined
  readonly kind: EditorKind
  readonly title?: string
  readonly allDay?: boolean
  readonly repeat?: string
  readonly event?: undefined
}
export type EditEventInitial = {
  readonly event: CalendarOccurrence
  /** The start of the occurrence that was clicked. */
  readonly occurrence: Date
}
export type EditorInitial = (NewItemInitial | EditEventInitial) & {
  /** What was typed when a save failed; it wins over everything else. */
  readonly unsaved?: ItemValues
}

export type ItemEditorProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly initial: EditorInitial | null
  readonly onSave: (values: ItemValues) => void
  readonly onDelete: () => void
}

export function CalendarItemEditor(_props: ItemEditorProps) {
  return null
}
