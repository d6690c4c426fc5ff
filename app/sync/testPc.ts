import type { SupabaseClient } from '@supabase/supabase-js'
import { onTestFinished } from 'vitest'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { openStore, testFolder } from '../database/testStore.ts'
import { createDiary } from './diary/diaryCloud.ts'
import { createMemoryStorage, type KeyStorage } from './diary/keyStorage.ts'
import { createEngine, type SyncEngine } from './engine.ts'
import { createTransport, type SyncCloud } from './transport.ts'

/** SQLite's own clock moves too: the triggers stamp with it. */
function moveClock(store: DatabaseManager, now: () => number): void {
  store._isoNow = () => new Date(now()).toISOString()
  store.db?.function('strftime', { varargs: true }, (_format, time: string, ...changes) => {
    const at = time === 'now' ? now() : Date.parse(time)
    return Number.isNaN(at) ? null : new Date(at + (changes.length > 0 ? 1 : 0)).toISOString()
  })
}

export type PcOptions = {
  readonly client: SupabaseClient
  readonly userId: string
  readonly now?: () => number
  /** Stands between this PC and the cloud, as the weather does. */
  readonly weather?: (cloud: SyncCloud) => SyncCloud
  readonly storage?: KeyStorage
}

export type TestPc = Awaited<ReturnType<typeof openPc>>

/** One of the user's PCs: a store on the disk with its own clock, and its sync. */
export async function openPc({
  client,
  userId,
  now = Date.now,
  weather = (cloud) => cloud,
  storage = createMemoryStorage(),
}: PcOptions) {
  const folder = testFolder()
  const cloud = weather(createTransport(() => client))
  const pc = {
    user: { userId, email: null } as { readonly userId: string; readonly email: null } | null,
    cloud,
    store: null as unknown as DatabaseManager,
    engine: null as unknown as SyncEngine,
    diary: null as unknown as ReturnType<typeof createDiary>,
    /** Also after a crash: what had reached the disk is there. */
    async start(): Promise<void> {
      const store = await openStore(folder)
      moveClock(store, now)
      // No test cuts the power.
      store.db?.pragma('synchronous = OFF')
      const diary = createDiary({ store, storage, getUserId: () => pc.user?.userId ?? null })
      await diary.load()
      const engine = createEngine({ store, cloud, diary, getUser: () => pc.user })
      Object.assign(pc, { store, diary, engine })
    },
    crash(): void {
      pc.store.close()
      pc.engine.interrupt()
    },
    rows: (table: string) => pc.store.changes.allRows(table),
  }
  await pc.start()
  onTestFinished(() => pc.crash())
  return pc
}
