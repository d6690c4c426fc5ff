/*
 * Builds complete rows for goals, milestones and steps from the few fields a caller gives, with
 * ids and times made up front. It stores nothing, so a caller can show the very row that it then
 * writes.
 */
import { newId } from '@/platform/index.ts'
import type { GoalPhase, GoalStep, NewGoal, NewPhase, NewStep } from './goal.ts'

/** Rows as they are written first. A page may show them before they are on disk. */

export type CreatedGoal = ReturnType<typeof newGoal>
/**
 * `||` replaces an empty string as well as a missing value, so a cleared emoji or colour gets its
 * default. Without a start date the goal starts now.
 */
export function newGoal(fields: NewGoal) {
  const now = new Date().toISOString()
  return {
    id: newId(),
    title: fields.title,
    description: fields.description || '',
    why: fields.why || '',
    emoji: fields.emoji || '🎯',
    color: fields.color || 'blue',
    start_date: fields.start_date || now,
    deadline: fields.deadline || null,
    category: fields.category || '',
    priority: fields.priority || 0,
    status: fields.status || 'active',
    created_at: now,
    updated_at: now,
  }
}

/** What is added to a shared goal belongs to it. */
export function newPhase(fields: NewPhase, sharedId: string | null): GoalPhase {
  const now = new Date().toISOString()
  return {
    id: newId(),
    goal_id: fields.goal_id,
    title: fields.title,
    description: fields.description || '',
    start_date: fields.start_date || null,
    deadline: fields.deadline || null,
    status: 'pending',
    order_index: fields.order_index || 0,
    completion_comment: null,
    created_at: now,
    updated_at: now,
    shared_id: sharedId,
  }
}

/**
 * `??` keeps an empty assignee, which means nobody. A missing or null one becomes nobody in a
 * shared goal and null, the user, in an own one.
 */
export function newStep(fields: NewStep, sharedId: string | null): GoalStep {
  const now = new Date().toISOString()
  return {
    id: newId(),
    goal_id: fields.goal_id,
    phase_id: fields.phase_id || null,
    title: fields.title,
    done: 0,
    done_at: null,
    estimate_minutes: fields.estimate_minutes || 0,
    due_at: fields.due_at || null,
    // A step of a shared goal is nobody's until somebody takes it.
    assignee_id: fields.assignee_id ?? (sharedId ? '' : null),
    task_id: null,
    order_index: fields.order_index || 0,
    created_at: now,
    updated_at: now,
    shared_id: sharedId,
    done_by: null,
  }
}

/**
 * The fields that change together when a step is ticked or unticked. Unticking clears the time
 * too, so no open step keeps a `done_at`.
 */
export const doneFields = (done: boolean, at: Date = new Date()) => ({
  done: done ? 1 : 0,
  done_at: done ? at.toISOString() : null,
  done_by: null,
})
