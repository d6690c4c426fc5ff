import { getBridge } from '@/platform/index.ts'
import { settleRewards } from '../reconcile/reconcileService.ts'
import { connectCalls } from './calls.ts'
import type { PageOperations, WorkerOperations } from './rewardWorker.ts'

type Settle = typeof settleRewards

function startWorker(): Settle {
  const worker = new Worker(new URL('./rewardWorker.ts', import.meta.url), { type: 'module' })
  const bridge = getBridge()!
  const page: PageOperations = {
    dbQuery: (sql, params) => bridge.dbQuery(sql, params),
    dbBatch: (statements) => bridge.dbBatch(statements),
    deviceId: () => bridge.sync.deviceId(),
  }
  const broken = new Promise<never>((_resolve, reject) => {
    worker.addEventListener('error', ({ message }) => reject(new Error(`The rewards' worker: ${message}`)))
  })
  const { settle } = connectCalls<WorkerOperations>(worker, page)
  return (now) => Promise.race([settle(now), broken])
}

let beside: Settle | undefined

/**
 * Looking through years of history takes longer than a frame, and it happens after each piece of work. So a worker does
 * it, and the page only passes on what the worker asks of the main process.
 */
export function settleBeside(now: Date): ReturnType<Settle> {
  if (typeof Worker === 'undefined' || !getBridge()) return settleRewards(now)
  beside ??= startWorker()
  return beside(now)
}
