import { categoriesValue } from '@/tasks/categories/categoryList.ts'
import type { NewTask, Task } from '@/tasks/task.ts'
import { succeeds } from '@/store/succeeds.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useCallback } from 'react'
import type { GoalStep } from './goal.ts'
import { goalService, linkToTask } from './goalService.ts'
import { useGoals } from './goalsStore.tsx'

export type SendStepRequest = {
  readonly step: Pick<GoalStep, 'id' | 'goal_id' | 'title' | 'estimate_minutes' | 'due_at' | 'shared_id'>
  readonly goalTitle?: string | null
  readonly goalEmoji?: string | null
  readonly phaseTitle?: string | null
  /** Laid over the fields that the step gives the task. */
  readonly extra?: Partial<NewTask>
}
export type SentStep = { readonly task: Task; readonly category: string }

const longestListName = 40

/** The task list of a goal. It is cut between whole characters: half an emoji would show as a broken sign. */
export function listNameOfGoal(title: string | null | undefined): string {
  if (!title) return 'Goal'
  if (title.length <= longestListName) return title
  let name = ''
  for (const { segment } of new Intl.Segmenter().segment(title)) {
    if (name.length + segment.length > longestListName) break
    name += segment
  }
  // A list that the goal has already goes on, whole or cut between words as older versions did.
  const inWords = title.slice(0, name.length + 1).replace(/\s+\S*$/, '')
  const lists = categoriesValue.get()
  return [name, inWords, title].find((known) => lists.some((list) => list.name === known)) ?? name.trimEnd()
}

/** Adds the goal's task list unless there is one of that name. */
export function ensureGoalCategory(name: string, emoji: string | null | undefined): void {
  categoriesValue.set((list) =>
    list.some((category) => category.name === name)
      ? list
      : [...list, { name, icon: emoji || 'lucide:Target' }],
  )
}

export function taskOfStep({ step, goalTitle, phaseTitle, extra }: SendStepRequest): NewTask {
  const milestone = phaseTitle ? `, milestone "${phaseTitle}"` : ''
  return {
    title: step.title,
    category: listNameOfGoal(goalTitle),
    priority: 1,
    estimated_minutes: step.estimate_minutes || 0,
    due_at: step.due_at || null,
    description: `Step from goal "${goalTitle || ''}"${milestone}.`,
    ...extra,
  }
}

/** Turns a goal's step into a task and links the two. Each call makes a new task: check `task_id` first. */
export function useSendStepToTasks(): (request: SendStepRequest) => Promise<SentStep> {
  const addTask = useTasks((value) => value.addTask)
  const refreshGoals = useGoals((value) => value.refreshGoals)
  return useCallback(
    async (request) => {
      const { step, goalTitle, goalEmoji } = request
      const category = listNameOfGoal(goalTitle)
      ensureGoalCategory(category, goalEmoji)
      const task = await addTask(taskOfStep(request), ({ id }) => [linkToTask(step, id)])
      // A line that cannot be written fails nothing.
      await succeeds(
        goalService.logActivity(step.goal_id, { type: 'step_sent', payload: { title: step.title } }),
      )
      // Until the step shows its task, a second press would make another one.
      await refreshGoals()
      return { task, category }
    },
    [addTask, refreshGoals],
  )
}
