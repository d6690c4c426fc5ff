import { GoalDetailsPage } from '@/goals/detail/GoalDetailsPage.tsx'
import { GoalHabits } from '@/habits/GoalHabits.tsx'
import { GoalNotes } from '@/notes/GoalNotes.tsx'

/** A goal's page with what habits and notes hold for it. */
export const GoalScreen = () => (
  <GoalDetailsPage
    linked={(goal) => (
      <>
        <GoalHabits goalId={goal.id} />
        <GoalNotes goal={goal} />
      </>
    )}
  />
)
