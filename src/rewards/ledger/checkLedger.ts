import { verifyLedgerChain, type ChainCheck } from './ledgerChain.ts'
import { ledgerDeviceId, readLedger } from './ledgerService.ts'

export type LedgerIntegrity = Pick<ChainCheck, 'ok' | 'rows' | 'brokenAt'>

/** Whether anybody has changed the ledger outside the application. */
export async function checkLedger(): Promise<LedgerIntegrity> {
  const { ok, rows, brokenAt } = await verifyLedgerChain(await readLedger(), await ledgerDeviceId())
  return { ok, rows, brokenAt }
}
