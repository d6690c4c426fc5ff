import type { StoreEngine } from './StoreEngine.ts'
import { STAMP_FORMAT } from './trackingTriggers.ts'

type Linked = { readonly task_id: string; readonly done: number; readonly updated_at: string }

const linkedSteps = (store: StoreEngine): readonly Linked[] =>
  store._all<Linked>(
    'SELECT task_id, COALESCE(done, 0) AS done, updated_at FROM goal_steps WHERE task_id IS NOT NULL',
  )

/** As old as the step's change, so that what was done to the task since, perhaps on another PC, stays the newer one. */
const setStatus = (status: string) =>
  `UPDATE tasks SET status = '${status}',
     updated_at = max(?, COALESCE(strftime('${STAMP_FORMAT}', updated_at, '+0.001 seconds'), ''))
   WHERE id = ?`

/**
 * Runs a change that brings what others have done, or leaves it behind. A step that somebody else has ticked takes my task
 * of it off my list, without a line in my history, and gives it back when it is open again. What I have finished myself
 * stays finished, and the step can be sent to my tasks anew.
 */
export function withTasksOfSteps<T>(store: StoreEngine, change: () => T): T {
  return store._transaction(() => {
    const before = new Map(linkedSteps(store).map(({ task_id, done }) => [task_id, done]))
    const answer = change()
    for (const { task_id, done, updated_at } of before.size > 0 ? linkedSteps(store) : []) {
      if (done === (before.get(task_id) ?? done)) continue
      if (done) {
        store._run(`${setStatus('completed')} AND status IS NOT 'completed'`, [updated_at, task_id])
        continue
      }
      store._run(
        `${setStatus('pending')} AND status = 'completed'
           AND id NOT IN (SELECT task_id FROM task_completions WHERE task_id IS NOT NULL)`,
        [updated_at, task_id],
      )
      store._silently(() =>
        store._run(
          `UPDATE goal_steps SET task_id = NULL
           WHERE task_id = ? AND task_id NOT IN (SELECT id FROM tasks WHERE status <> 'completed')`,
          [task_id],
        ),
      )
    }
    return answer
  })
}
