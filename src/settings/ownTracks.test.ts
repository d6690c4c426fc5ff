// @vitest-environment happy-dom
import { rmSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { safetyCopies } from '../../app/database/safetyCopies.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { trackFiles } from '@/platform/trackFiles.ts'
import type { UserTrack } from '@/sound/tracks.ts'
import { restoreBackup } from '@/store/backup.ts'
import { openTracks } from './ownTracks.ts'

const track = (id: string): UserTrack => ({ id, name: id, src: `kept-track:${id}`, type: 'file' })

test('a song stays for the playlist and for the way back to before a restore, not for one that was only looked at', async () => {
  const { store } = await openPageDatabase()
  const { folder } = store.storageInfo()
  const files = new Set(['listed', 'before', 'loose'])
  vi.spyOn(trackFiles, 'ids').mockImplementation(async () => [...files])
  vi.spyOn(trackFiles, 'get').mockResolvedValue(new Blob(['x']))
  vi.spyOn(trackFiles, 'remove').mockImplementation(async (id) => void files.delete(id))
  Object.assign(window.AppBridge!, {
    restoreData: async () => ({ restored: false }),
    getStorageInfo: async () => ({ ...store.storageInfo(), copies: safetyCopies(folder) }),
  })
  const settings = JSON.stringify({ playlist: [track('before')] })
  const { safetyCopy } = await store.restore([], { pageValuesBefore: { 'app-settings': settings } })
  await restoreBackup()

  await openTracks([track('listed')])
  expect([...files]).toEqual(['listed', 'before'])
  rmSync(safetyCopy!)
  await openTracks([track('listed')])
  expect([...files]).toEqual(['listed'])
})
