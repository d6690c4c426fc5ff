import { beforeEach, expect, test, vi } from 'vitest'
import { syncOff } from '@bridge/status.ts'
import { openPc } from '../../../app/sync/testPc.ts'
import { newAccount } from '../../../tests/cloud.ts'
import { bridgeTo } from '../../../tests/pageDatabase.ts'
import { syncApi } from '@/platform/index.ts'
import { lockVault } from '../vaultCrypto.ts'
import { createDiaryStore, type DiaryStore } from './diaryStore.ts'
import { adoptSyncedPin } from './syncedPin.ts'

// The first test may have to wait for the cloud's start.
vi.setConfig({ testTimeout: 120_000 })

beforeEach(() => void vi.stubGlobal('window', new EventTarget()))

/** Two PCs in step, whose diary has a passphrase, and the pages of the one at which somebody sits. */
async function twoPcs() {
  const account = await newAccount()
  const open = async () => {
    const pc = await openPc(account)
    await pc.diary.setPassphrase(pc.cloud, 'a walk by the sea')
    const pages = bridgeTo(pc.store)
    /** Starts the application there, with the PIN where it asks for one. */
    const sit = async (pin?: string): Promise<DiaryStore> => {
      pages.use()
      vi.spyOn(syncApi, 'status').mockResolvedValue({ ...syncOff, state: 'synced' })
      vi.spyOn(syncApi, 'getVaultConflict').mockImplementation(async () => pc.diary.adoptable())
      vi.spyOn(syncApi, 'resolveVaultConflict').mockImplementation(async ({ adopted }) => {
        pc.diary.resolveVaultConflict(adopted as 'cloud' | 'offer')
        return syncOff
      })
      lockVault()
      const diary = createDiaryStore()
      await diary.loadDiary()
      if (pin && !diary.state.getState().isOpen) expect(await diary.unlock(pin)).toBe(true)
      return diary
    }
    return { ...pc, sit }
  }
  const [desk, laptop] = [await open(), await open()]
  const meet = async () => {
    for (const pc of [desk, laptop, desk, laptop, desk]) await pc.engine.cycle()
  }
  return { desk, laptop, meet }
}

async function write(diary: DiaryStore, content: string): Promise<void> {
  if (!diary.state.getState().entries[0]) await diary.startEntry('free')
  else await diary.openEntry(diary.state.getState().entries[0]!.id)
  diary.patchEntry({ content })
  expect(await diary.flushSave()).toBe(true)
}

/** The PIN opens the same words on both PCs, and none of them stands in the clear. */
async function expectLocked({ desk, laptop, meet }: Awaited<ReturnType<typeof twoPcs>>, pin: string) {
  // Whoever opens the diary seals what has come in the clear.
  for (const pc of [desk, laptop]) {
    const { entries } = (await pc.sit(pin)).state.getState()
    expect(entries).toMatchObject([{ content: 'Monday, and the train', locked: false }])
  }
  await meet()
  expect(desk.rows('diary_entries')).toMatchObject([{ encrypted: 1, content: null }])
  for (const table of ['diary_entries', 'diary_vault']) expect(laptop.rows(table)).toEqual(desk.rows(table))
}

test.each<readonly [string, boolean, (diary: DiaryStore) => Promise<unknown>]>([
  ['on', false, (diary) => diary.protectDiary('2468')],
  ['off', true, (diary) => diary.turnOffProtection()],
])('words written on a train outlive a PIN that is turned %s at home', async (_case, hasPin, change) => {
  const pcs = await twoPcs()
  const { desk, laptop, meet } = pcs
  const atHome = await desk.sit()
  await write(atHome, 'Monday')
  if (hasPin) await atHome.protectDiary('2468')
  await meet()
  await write(await laptop.sit('2468'), 'Monday, and the train')
  await change(await desk.sit('2468'))
  await meet()
  await expectLocked(pcs, '2468')
})

test('words that were locked on a train with the old PIN open with the one that was set at home', async () => {
  const pcs = await twoPcs()
  const { desk, laptop, meet } = pcs
  const atHome = await desk.sit()
  await write(atHome, 'Monday')
  await atHome.protectDiary('2468')
  await meet()
  await write(await laptop.sit('2468'), 'Monday, and the train')
  const again = await desk.sit('2468')
  await again.turnOffProtection()
  await again.protectDiary('1357')
  await meet()
  expect(await adoptSyncedPin(await laptop.sit('2468'), '1357')).toBe(true)
  await meet()
  await expectLocked(pcs, '1357')
})

test('a PIN that is turned off at home is gone from the other PC, too', async () => {
  const { desk, laptop, meet } = await twoPcs()
  const atHome = await desk.sit()
  await write(atHome, 'Monday')
  await atHome.protectDiary('2468')
  await meet()
  await laptop.sit('2468')
  await (await desk.sit('2468')).turnOffProtection()
  await meet()
  expect((await laptop.sit()).state.getState()).toMatchObject({
    vault: null,
    entries: [{ content: 'Monday' }],
  })
})
