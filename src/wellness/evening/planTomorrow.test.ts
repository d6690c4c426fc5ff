import { addDays } from 'date-fns'
import { expect, it } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import type { Task } from '@/tasks/task.ts'
import { eveningRoutine } from './eveningRoutine.ts'
import { planTomorrow, type PlannedTasks } from './planTomorrow.ts'

const today = dayKey()
const tomorrow = dayKey(addDays(new Date(), 1))

/** A task list that can break at a title. */
function taskList() {
  const list: Task[] = []
  let broken = ''
  const refuse = (title?: string) => {
    if (title && title === broken) throw new Error('disk')
  }
  const store: PlannedTasks = {
    tasks: list,
    addTask: async (fields) => {
      refuse(fields.title)
      const task = { id: `t${list.length + 1}`, status: 'pending', ...fields } as Task
      list.push(task)
      return task
    },
    updateTask: async (id, fields) => {
      refuse(fields.title)
      const index = list.findIndex((task) => task.id === id)
      list[index] = { ...list[index]!, ...fields } as Task
      return true
    },
  }
  const shown = () => list.map(({ title, focus_date }) => `${title}:${focus_date === tomorrow}`)
  return { list, store, shown, breakAt: (title: string) => void (broken = title) }
}

it('turns the lines into tasks of tomorrow, and back into loose ones when the list gets shorter', async () => {
  const { list, store, shown } = taskList()
  const plan = await planTomorrow(eveningRoutine(today), [' Call Ana ', '', 'Draft'], store)
  expect(plan).toMatchObject({ forDay: tomorrow, taskIds: ['t1', 't2'], titles: ['Call Ana', 'Draft'] })
  expect(list[0]).toMatchObject({ category: 'Inbox', priority: 1 })

  const shorter = await planTomorrow(plan, ['Draft first'], store)
  expect([shorter.taskIds, shown()]).toEqual([['t1'], ['Draft first:true', 'Draft:false']])
})

it('leaves a finished task alone', async () => {
  const { list, store } = taskList()
  const plan = await planTomorrow(eveningRoutine(today), ['Read'], store)
  list[0] = { ...list[0]!, status: 'completed' }
  expect((await planTomorrow(plan, ['Read more'], store)).taskIds).toEqual(['t2'])
  expect(list.map(({ title }) => title)).toEqual(['Read', 'Read more'])
})

it('makes no task twice when the first try breaks half way', async () => {
  const { store, shown, breakAt } = taskList()
  let state = eveningRoutine(today)
  const plan = () =>
    planTomorrow(state, ['One', 'Two'], store, (taskIds) => void (state = { ...state, taskIds }))
  breakAt('Two')
  await expect(plan()).rejects.toThrow('disk')
  breakAt('')
  expect([(await plan()).taskIds, shown()]).toEqual([
    ['t1', 't2'],
    ['One:true', 'Two:true'],
  ])
})
