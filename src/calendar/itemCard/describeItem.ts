/*
 * Turns calendar items and whole days into popover content: title, colour, lines of text and the
 * actions on offer. The factory takes the visit, planning, editing and removal functions once, and
 * the describers it returns build plain objects whose callbacks close over them. Describing writes
 * nothing; work starts when an action is clicked. Most asynchronous actions are started with
 * `void`, so the popover does not wait for them. Lines that do not apply are given as empty text,
 * which the popover leaves out.
 */
import { format } from 'date-fns'
import { atMinutes, formatDuration, formatTimeRange, parseDateValue } from '@/dates/dates.ts'
import { noteTemplates } from '@/notes/noteTemplates.ts'
import { notesService } from '@/notes/notesService.ts'
import { focusStartRequest } from '@/tasks/item/focusStart.ts'
import { isTaskDone, type Task } from '@/tasks/task.ts'
import {
  CalendarX,
  Check,
  ExternalLink,
  FileText,
  Moon,
  Pencil,
  Play,
  Plus,
  RotateCcw,
  Trash2,
  Wand2,
} from '@/ui/icons/icons.tsx'
import { succeeds } from '@/store/succeeds.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { repeatOptions } from '@/dates/planOptions.ts'
import type { CalendarEvent } from '../calendarService.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import { updateTask } from '../calendarWrites.ts'
import type { Editing } from '../editor/saveItem.ts'
import { plannedMinutes, restMinutesOfDay } from '../days/freeSlot.ts'
import type { PopoverContent } from './ItemPopover.tsx'
import type { Removals } from './removeItem.ts'
import type { Planning } from '../planning/planning.ts'

const fullDay = (day: Date) => format(day, 'EEEE, MMM d')
const when = (item: CalendarItem) =>
  item.allDay
    ? fullDay(item.start)
    : `${format(item.start, 'EEE, MMM d')} · ${formatTimeRange(item.start, item.end)}`

/**
 * Null gives an empty line, so nothing is said about focus, while zero is a real answer and yields
 * the "No focus time yet" text. With 25 minutes focused on a task planned for 60, the line
 * compares the two durations.
 */
function focusLine(task: Task, focused: number | null): string {
  if (focused === null) return ''
  const planned = formatDuration(plannedMinutes(task))
  return focused > 0
    ? `Focused ${formatDuration(focused)} of ${planned} planned`
    : `Planned ${planned}. No focus time yet.`
}

/** What the popover says of an item and offers to do with it. */
export function createItemActions(
  visit: CalendarVisit,
  { findTimeFor, resolvePlanPayload }: Planning,
  { openItemEditor }: Editing,
  { deleteEventWithRepeatChoice, removeRestWithUndo, toggleRestDay }: Removals,
) {
  // Only a pending task is moved to progress first; one with another status goes straight to the
  // focus page. If that write fails, the page is not opened, so a focus session never starts from
  // here on a task still marked as pending.
  async function startTaskFocus(task: Task): Promise<void> {
    if (task.status === 'pending' && !(await succeeds(visit.updateTaskStatus(task.id, 'progress')))) return
    visit.goTo('/focus', focusStartRequest(task))
  }

  /** One meeting note for each event and day. */
  async function takeEventNotes(event: CalendarEvent, occurrence: Date): Promise<void> {
    // The title is what tells the notes of one event apart: a weekly "Standup" gets one note per
    // day, such as "Standup · Mar 4". After either the note or the event is renamed the search
    // finds no match, and a new note is made.
    const title = `${event.title} · ${format(occurrence, 'MMM d')}`
    try {
      const notes = await notesService.notesFor('event', event.id)
      // Creation runs only when no note matches. Without a meeting template the note starts out
      // empty.
      const id =
        notes.find((note) => note.title === title)?.id ??
        (await notesService.createLinked({
          title,
          content: noteTemplates.find((template) => template.id === 'meeting')?.html ?? '',
          targetType: 'event',
          targetId: event.id,
        }))
      visit.goTo(`/notes?note=${id}`)
    } catch {
      // Covers the search as well as the creation, so a failure in either leaves the user on the
      // calendar.
      visit.showToast('Could not open the notes of this event. Try again.', 'error')
    }
  }

  const openPage = (label: string, path: string, primary = false) => ({
    label,
    icon: ExternalLink,
    primary,
    // The path is fixed when the item is described, not when the button is clicked.
    onClick: () => visit.goTo(path),
  })
  const findTime = (type: 'task' | 'step', id: string, hidden = false) => ({
    label: 'Find a time',
    icon: Wand2,
    primary: true,
    hidden,
    // Takes only type and id, so it serves tasks and steps alike.
    onClick: () => void findTimeFor({ type, id }),
  })

  // The switch on `kind` also narrows `item.ref`, so each branch sees the fields of its own row.
  // `focused` matters to tasks alone.
  function describeCalendarItem(item: CalendarItem, focused: number | null): PopoverContent {
    const { color, emoji } = item
    switch (item.kind) {
      case 'task': {
        const { ref: task } = item
        const due = parseDateValue(task.due_at)
        // Decides between two sets of buttons: Focus and Done for an open task, Reopen for a
        // finished one. Unplan is offered for both.
        const done = isTaskDone(task)
        return {
          title: task.title,
          color: 'blue',
          lines: [
            when(item),
            task.category ? `In Tasks: ${task.category}` : '',
            due ? `Due ${format(due, 'EEE MMM d')}` : '',
            focusLine(task, focused),
          ],
          actions: [
            {
              label: 'Focus',
              icon: Play,
              primary: true,
              hidden: done,
              onClick: () => void startTaskFocus(task),
            },
            {
              label: 'Done',
              icon: Check,
              hidden: done,
              onClick: () => void visit.updateTaskStatus(task.id, 'completed', visit.takeBacks),
            },
            {
              label: 'Reopen',
              icon: RotateCcw,
              hidden: !done,
              onClick: () => void visit.updateTaskStatus(task.id, 'pending', visit.takeBacks),
            },
            {
              label: 'Unplan',
              icon: CalendarX,
              // The start and the length are cleared together. The last argument carries the
              // values the task had when it was described.
              onClick: () =>
                void updateTask(
                  visit,
                  task.id,
                  { planned_start: null, planned_minutes: null },
                  { planned_start: task.planned_start, planned_minutes: task.planned_minutes },
                ),
            },
            openPage('Open Tasks', '/tasks'),
          ],
        }
      }
      case 'event': {
        const { ref: event } = item
        // An event that does not repeat, or whose rule is not among the options, gives a falsy
        // value here, and the "Repeats" line stays empty.
        const repeat = event.repeat && repeatOptions.find((option) => option.id === event.repeat)
        return {
          title: event.title,
          color: event.color || 'violet',
          lines: [
            when(item),
            event.place ? `Place: ${event.place}` : '',
            repeat ? `Repeats: ${repeat.label.toLowerCase()}` : '',
            event.notes ?? '',
          ],
          actions: [
            {
              label: 'Edit',
              icon: Pencil,
              primary: true,
              // All occurrences of a series share one event row, so the start of the clicked one
              // is passed along to say which day is meant.
              onClick: () => visit.openEditor({ event, occurrence: item.start }),
            },
            {
              label: 'Take notes',
              icon: FileText,
              onClick: () => void takeEventNotes(event, item.start),
            },
            {
              label: event.repeat ? 'Delete…' : 'Delete',
              icon: Trash2,
              danger: true,
              // A repeating event asks what to remove before anything is deleted, which the dots
              // in its label announce. A single event is deleted at once.
              onClick: () => void deleteEventWithRepeatChoice(event, item.start),
            },
          ],
        }
      }
      case 'due':
        return {
          title: item.title,
          color: item.late ? 'amber' : 'coral',
          lines: [
            item.late
              ? `Was due ${format(item.start, 'EEE MMM d')}. Needs a new date.`
              : `Due ${fullDay(item.start)}`,
            'Drag it onto a time, or let Find a time pick one.',
          ],
          actions: [findTime('task', item.ref.id), openPage('Open Tasks', '/tasks')],
        }
      case 'milestone':
      case 'target': {
        // Milestones and targets share the goal, its page and the date line. Only a milestone gets
        // the second line, with a tick once it is reached.
        const { goal } = item.ref
        return {
          title: item.kind === 'target' ? `Target: ${goal.title}` : item.title,
          color,
          emoji,
          lines: [
            fullDay(item.start),
            item.kind === 'milestone' ? `Milestone of ${goal.title}${item.done ? ' · reached ✓' : ''}` : '',
          ],
          actions: [openPage('Open goal', `/goals/${goal.id}`, true)],
        }
      }
      case 'step': {
        const { ref: step } = item
        // A step for which no plan payload can be resolved keeps its card but loses the "Find a
        // time" button. This is checked when the card is described.
        const open = resolvePlanPayload({ type: 'step', id: step.id }) !== null
        return {
          title: item.title,
          color,
          emoji,
          lines: [`Due ${fullDay(item.start)}`, `Step of ${step.goal_title}`],
          actions: [findTime('step', step.id, !open), openPage('Open goal', `/goals/${step.goal_id}`)],
        }
      }
      case 'habits':
        return {
          title: `Habits · ${format(item.ref.day, 'EEE MMM d')}`,
          color: 'teal',
          glyph: 'sprout',
          lines: item.ref.dots.map((dot) => `${dot.done ? '✓' : '○'} ${dot.title}`),
          actions: [openPage('Open Habits', '/habits', true)],
        }
      case 'rest': {
        const weekday = format(item.start, 'EEEE')
        // Picks the wording of both the card and the message after removal: a whole day is named
        // by its weekday, a shorter block by its time range.
        const allDay = Boolean(item.ref.all_day)
        return {
          title: item.ref.label || 'Rest',
          color: 'slate',
          emoji: '🌙',
          lines: [
            allDay ? `${weekday} is a rest day.` : formatTimeRange(item.start, item.end),
            'Find a time never plans anything here.',
          ],
          actions: [
            {
              label: 'Remove rest',
              icon: Trash2,
              onClick: () =>
                void removeRestWithUndo(
                  [item.ref.id],
                  allDay ? `${weekday} is a normal day again.` : 'Rest block removed.',
                ),
            },
          ],
        }
      }
      // Of the kinds that have an icon, only `more` gets here; it has no row of its own to act on,
      // so it offers no actions.
      default:
        return { title: item.title, color: 'blue', lines: [when(item)] }
    }
  }

  /** The menu of a whole day. */
  function describeDay(day: Date, openDay: ((day: Date) => void) | null): PopoverContent {
    // Only blocks that last all day make a rest day. A day with just a one-hour block gives an
    // empty `restDays` and is still offered "Mark as rest day".
    const rest = restMinutesOfDay(visit.calendar.rows().rest, day)
    const restDays = rest.filter((block) => block.all_day).map(({ id }) => id)
    return {
      title: fullDay(day),
      color: 'slate',
      actions: [
        {
          label: 'New here',
          icon: Plus,
          primary: true,
          // Minutes from midnight: 540 and 600, so the new item is proposed from 9:00 to 10:00.
          onClick: () => openItemEditor(atMinutes(day, 9 * 60), atMinutes(day, 10 * 60)),
        },
        {
          label: restDays.length > 0 ? 'Make it a normal day' : 'Mark as rest day',
          icon: Moon,
          // The ids decide the direction: with none a rest day is added, otherwise exactly these
          // blocks are removed.
          onClick: () => void toggleRestDay(day, restDays),
        },
        { label: 'Open day', icon: ExternalLink, hidden: !openDay, onClick: () => openDay?.(day) },
      ],
    }
  }

  return { describeCalendarItem, describeDay, startTaskFocus, takeEventNotes }
}
