/** A cloud for one run of tests. Ends, and leaves nothing behind, when the process that started it is gone. */
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { prepareCloud } from '../scripts/prepare.mjs'

process.once('disconnect', () => process.exit())
// The terminal sends these to everyone; the parent decides.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => {})

prepareCloud()
const { startLocalCloud } = await import('./localCloud.ts')
const addresses = await startLocalCloud({
  folder: join(tmpdir(), `pellmora-cloud-${process.pid}`),
  kind: 'throw-away',
})
process.send?.(addresses)
