/** `npm run cloud`: the hosted project on this machine, for trying accounts, sync and Grove without one of your own. */
import { join } from 'node:path'
import { reachableFolder } from './database.ts'
import { startLocalCloud } from './localCloud.ts'

const folder = reachableFolder(join(import.meta.dirname, 'data'))
const cloud = await startLocalCloud({
  folder,
  kind: 'kept',
  port: 54330,
  onMail: (recipient, code) => console.log(`✉ ${recipient}: ${code}`),
})

console.log(`
▸ The cloud runs at ${cloud.url} and keeps its data in ${folder}.
  Open the application on it in another terminal:

    PELLMORA_CLOUD_URL=${cloud.url} PELLMORA_CLOUD_KEY=${cloud.key} npm start

  A second PC is the same with a data folder of its own: PELLMORA_USER_DATA=second-pc
  Every mail that the cloud would send appears here as its code. Ctrl+C ends it.
`)

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.once(signal, () => {
    cloud.stop()
    process.exit()
  })
}
