import type { Row } from '@bridge/appBridge.ts'
import { SYNC_TABLES, type SyncTable } from '../database/tables.ts'

/** A row as the cloud holds it, or as one asks the cloud to hold it. */
export type CloudRow = Readonly<Record<string, unknown>>

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** What the diary does to its rows on their way. Rows of other tables pass unchanged. */
export type DiaryCodec = {
  readonly seal: (table: string, row: Row) => Row
  /** Null when the row cannot be read with this PC's key. */
  readonly open: (table: string, row: CloudRow) => CloudRow | null
  /** Whether an opened row may be taken: by the normal rules, not at all, or whatever the clocks say. */
  readonly gate: (table: string, row: CloudRow, isDelete: boolean) => boolean | 'force'
}

/** What one cycle may do with the diary. */
export type CycleContext = {
  /** This PC holds the diary key of the signed-in account. */
  readonly diaryReady: boolean
  readonly codec?: DiaryCodec | undefined
  /** This PC's diary PIN differs from the one in the cloud, or has been turned off, and that stays home for now. */
  readonly vaultHold: boolean
  /** Tables for which this cloud lacks the migration. */
  readonly unknown?: readonly string[]
  /** Lets everything else that waits in this process go first. Rejects once the cycle has to end. */
  readonly pause?: () => Promise<void>
  /** Rows of this table have changed here. */
  readonly onApplied?: (table: string) => void
}

export const DIARY = 'diary_entries'
export const VAULT = 'diary_vault'
/** They leave this PC only once it holds the diary's key. The photos, which go unsealed, are as private as its words. */
export const DIARY_TABLES: readonly string[] = [DIARY, VAULT, 'stickers']

/** A table that sits out is neither sent nor asked for; its changes wait. */
export const isSkipped = (table: string, context?: CycleContext): boolean =>
  (DIARY_TABLES.includes(table) && !context?.diaryReady) ||
  (table === VAULT && Boolean(context?.vaultHold)) ||
  Boolean(context?.unknown?.includes(table))

export const syncedTables = (context?: CycleContext): readonly SyncTable[] =>
  SYNC_TABLES.filter(({ name }) => !isSkipped(name, context))

export const keyCols = (table: string): readonly string[] =>
  SYNC_TABLES.find(({ name }) => name === table)?.key ?? []

export const keyOf = (table: string, row: CloudRow): CloudRow =>
  Object.fromEntries(keyCols(table).map((column) => [column, row[column]]))

/** The key as the outbox writes it, so that the two compare as text. */
export const keyText = (table: string, row: CloudRow): string => JSON.stringify(keyOf(table, row))
