import type { Task, TaskCompletion } from './task.ts'

let count = 0

/** A task for tests; times may be local texts such as "2026-03-05T15:00". */
export function testTask(fields: Partial<Task> = {}): Task {
  count += 1
  return {
    id: `task-${count}`,
    title: 'Report',
    description: '',
    category: 'Work',
    priority: 0,
    is_today_focus: 0,
    focus_date: null,
    status: 'pending',
    due_at: null,
    estimated_minutes: 0,
    planned_start: null,
    planned_minutes: null,
    created_at: new Date(count * 1000).toISOString(),
    updated_at: null,
    ...fields,
  }
}

export function testCompletion(completedAt: string, fields: Partial<TaskCompletion> = {}): TaskCompletion {
  count += 1
  return {
    id: `completion-${count}`,
    task_id: `gone-${count}`,
    title: 'Report',
    category: 'Work',
    priority: 0,
    estimated_minutes: 0,
    was_focus: 0,
    completed_at: new Date(completedAt).toISOString(),
    ...fields,
  }
}
