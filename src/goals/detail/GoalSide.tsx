import { useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useHabits } from '@/habits/habitsStore.tsx'
import { notesService } from '@/notes/notesService.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { GoalSidePanel } from '../side/GoalSidePanel.tsx'

type SideProps = Omit<
  Parameters<typeof GoalSidePanel>[0],
  'habits' | 'notes' | 'onOpenHabit' | 'onGoToHabits' | 'onOpenNote' | 'onNewNote'
>

const linkedNotes = (goalId: string) =>
  createRowStore({
    tables: ['notes', 'note_links'],
    read: async () => ({ notes: await notesService.notesFor('goal', goalId) }),
    empty: { notes: [] },
  })

/** Adds what other parts of the application hold for this goal. */
export function GoalSide({ goal, ...props }: SideProps) {
  const navigate = useNavigate()
  const [noteStore] = useState(() => linkedNotes(goal.id))
  const notes = useRows(noteStore, (rows) => rows.notes)
  const allHabits = useHabits((value) => value.habits)
  const habits = useMemo(() => allHabits.filter((habit) => habit.goal_id === goal.id), [allHabits, goal.id])
  const { run } = useInFlight()
  const showToast = useToast()?.showToast

  const openNote = (id: string) => void navigate(`/notes?note=${id}`)
  const newNote = () =>
    void run(async () => {
      try {
        const title = `${goal.title}: notes`
        openNote(
          await notesService.createLinked({ title, content: '', targetType: 'goal', targetId: goal.id }),
        )
      } catch (error) {
        console.error('A note for a goal was not created:', error)
        showToast?.('Could not create the note. Please try again.', 'error')
      }
    })

  return (
    <GoalSidePanel
      {...props}
      goal={goal}
      habits={habits}
      notes={notes}
      onOpenHabit={(id) => void navigate(`/habits/${id}`)}
      onGoToHabits={() => void navigate('/habits')}
      onOpenNote={openNote}
      onNewNote={newNote}
    />
  )
}
