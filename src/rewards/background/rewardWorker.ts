import type { AppBridge } from '@bridge/appBridge.ts'
import { computeMomentumStats } from '../reconcile/activityService.ts'
import { readStanding, settleRewards } from '../reconcile/reconcileService.ts'
import { connectCalls } from './calls.ts'

/** What the worker asks of the page, which alone can reach the main process. */
export type PageOperations = Pick<AppBridge, 'dbQuery' | 'dbBatch'> & Pick<AppBridge['sync'], 'deviceId'>
export type WorkerOperations = {
  readonly settle: typeof settleRewards
  readonly standing: typeof readStanding
  readonly stats: typeof computeMomentumStats
}
const operations: WorkerOperations = {
  settle: settleRewards,
  standing: readStanding,
  stats: computeMomentumStats,
}

const { dbQuery, dbBatch, deviceId } = connectCalls<PageOperations>(self, operations)
// Services find the main process here, as they do in a page.
Object.assign(globalThis, { window: { AppBridge: { dbQuery, dbBatch, sync: { deviceId } } } })
