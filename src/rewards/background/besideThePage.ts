import { getBridge } from '@/platform/index.ts'
import { computeMomentumStats } from '../reconcile/activityService.ts'
import { readStanding, settleRewards } from '../reconcile/reconcileService.ts'
import { connectCalls } from './calls.ts'
import type { PageOperations, WorkerOperations } from './rewardWorker.ts'

function startWorker(): WorkerOperations {
  const worker = new Worker(new URL('./rewardWorker.ts', import.meta.url), { type: 'module' })
  const bridge = getBridge()!
  const page: PageOperations = {
    dbQuery: (sql, params) => bridge.dbQuery(sql, params),
    dbBatch: (statements) => bridge.dbBatch(statements),
    deviceId: () => bridge.sync.deviceId(),
  }
  const operations = connectCalls<WorkerOperations>(worker, page)
  // One that broke down answers nothing any more; the next question starts another.
  worker.addEventListener('error', () => {
    worker.terminate()
    running = undefined
  })
  return operations
}

let running: WorkerOperations | undefined

/**
 * Looking through years of history takes longer than a frame, and it happens after each piece of work. So a worker does
 * it, and the page only passes on what the worker asks of the main process.
 */
export function besideThePage(): WorkerOperations {
  if (typeof Worker === 'undefined' || !getBridge())
    return { settle: settleRewards, standing: readStanding, stats: computeMomentumStats }
  running ??= startWorker()
  return running
}
