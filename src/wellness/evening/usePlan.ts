import { useEffect, useState } from 'react'
import { countLabel } from '@/dates/dates.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import {
  cleanEveningPicks,
  eveningPickSlots,
  waitingDraft,
  type EveningDraft,
  type EveningRoutineState,
} from './eveningRoutine.ts'
import { eveningDraft } from './eveningRoutineValue.ts'
import { planTomorrow } from './planTomorrow.ts'

type ChangeDraft = (next: (current: EveningDraft | null) => EveningDraft | null) => void

/** What is being written. It is held here too, so that a full storage takes no letter. */
export function useEveningDraft(now: Date, phase: DayPhase): readonly [EveningDraft | null, ChangeDraft] {
  const [draft, setDraft] = useState(() => waitingDraft(eveningDraft.get(), now, phase))
  useEffect(() => eveningDraft.subscribe(() => setDraft(eveningDraft.get())), [])
  const change: ChangeDraft = (next) => {
    setDraft(next)
    eveningDraft.set(next)
  }
  return [draft, change]
}

/** Tomorrow's list, saved and being written. */
export function usePlan(
  routine: EveningRoutineState,
  [written, changeDraft]: ReturnType<typeof useEveningDraft>,
  onSaved: (plan: EveningRoutineState) => void,
) {
  const toast = useToast()
  const tasks = useTasks(({ tasks: list, addTask, updateTask }) => ({ tasks: list, addTask, updateTask }))
  const [isEditing, setEditing] = useState(false)
  const hasPlan = routine.taskIds.length > 0
  // Their tasks may have another name by now, which the form must not take back.
  const titles = routine.titles.map(
    (title, slot) => tasks.tasks.find(({ id }) => id === routine.taskIds[slot])?.title ?? title,
  )
  const { lines, taskIds } = written ?? { lines: eveningPickSlots(titles), taskIds: routine.taskIds }
  const picks = cleanEveningPicks(lines)

  return {
    titles,
    lines,
    hasPlan,
    hasPicks: picks.length > 0,
    isOpen: !hasPlan || isEditing || written !== null,
    edit: () => setEditing(true),
    write(slot: number, text: string) {
      const next = { evening: routine.day, lines: lines.with(slot, text), taskIds }
      changeDraft(() => next)
    },
    cancel() {
      changeDraft(() => null)
      setEditing(false)
    },
    async save(): Promise<boolean> {
      const carriedBy = (ids: readonly string[]) => changeDraft((now) => now && { ...now, taskIds: ids })
      try {
        const plan = await planTomorrow({ ...routine, taskIds }, lines, tasks, carriedBy)
        onSaved(plan)
        // Whoever has typed on meanwhile goes on.
        changeDraft((now) => (now && now.lines !== lines ? { ...now, taskIds: plan.taskIds } : null))
      } catch {
        toast?.showToast('Could not save your list. Try again.', 'error')
        return false
      }
      setEditing(false)
      const message = hasPlan
        ? "Tomorrow's list updated"
        : `${countLabel(picks.length, 'thing')} saved for tomorrow`
      toast?.showToast(message, 'success')
      return true
    },
  }
}
