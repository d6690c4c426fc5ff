import { useNavigate } from 'react-router-dom'
import { LinkedRows } from '@/goals/side/LinkedRows.tsx'
import type { HabitWithStats } from './habit.ts'
import { HabitGlyph } from './HabitGlyph.tsx'
import { scheduleLabel } from './habitSchedule.ts'
import { useHabits } from './habitsStore.tsx'

function stateOf(habit: HabitWithStats) {
  const { completedToday, stats } = habit
  const streak = stats.streak > 0 && `${stats.streak}-${stats.unit} streak`
  const text = streak || (stats.dueToday ? 'Today' : scheduleLabel(habit))
  return { text: completedToday ? 'Done today' : text, done: completedToday }
}

/** The habits that support a goal, beside its road. */
export function GoalHabits({ goalId }: { readonly goalId: string }) {
  const navigate = useNavigate()
  const habits = useHabits((value) => value.habits.filter((habit) => habit.goal_id === goalId))
  const reading = useHabits(({ loading, error }) => ({ loading, error }))
  return (
    <LinkedRows
      title="Supporting habits"
      empty="Big goals are built by small daily habits. Link one from the habit builder."
      {...reading}
      rows={habits.map((habit) => ({
        id: habit.id,
        icon: <HabitGlyph emoji={habit.emoji} size={16} />,
        name: habit.title,
        state: stateOf(habit),
      }))}
      onOpen={(id) => void navigate(`/habits/${id}`)}
      action={{ label: 'Go to Habits', onClick: () => void navigate('/habits') }}
    />
  )
}
