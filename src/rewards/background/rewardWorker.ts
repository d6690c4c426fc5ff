import type { AppBridge } from '@bridge/appBridge.ts'
import { settleRewards } from '../reconcile/reconcileService.ts'
import { connectCalls } from './calls.ts'

/** What the worker asks of the page, which alone can reach the main process. */
export type PageOperations = Pick<AppBridge, 'dbQuery' | 'dbBatch'> & Pick<AppBridge['sync'], 'deviceId'>
export type WorkerOperations = { settle: typeof settleRewards }

const { dbQuery, dbBatch, deviceId } = connectCalls<PageOperations>(self, { settle: settleRewards })
// Services find the main process here, as they do in a page.
Object.assign(globalThis, { window: { AppBridge: { dbQuery, dbBatch, sync: { deviceId } } } })
