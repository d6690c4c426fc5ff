/** `npm run cloud`: the hosted project on this machine, for trying accounts, sync and Grove without one of your own. */
import { homedir } from 'node:os'
import { join } from 'node:path'
import { reachableFolder } from './database.ts'
import { startLocalCloud } from './localCloud.ts'

const folder = reachableFolder(join(import.meta.dirname, 'data'))
const PORT = 54330
const cloud = await startLocalCloud({
  folder,
  kind: 'kept',
  port: PORT,
  onMail: (recipient, code) => console.log(`✉ ${recipient}: ${code}`),
}).catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `Port ${PORT} is taken: the cloud runs already.` : error)
  process.exit(1)
})

console.log(`
▸ The cloud runs at ${cloud.url} and keeps its data in ${folder}.
  Open the application on it in another terminal:

    PELLMORA_CLOUD_URL=${cloud.url} PELLMORA_CLOUD_KEY=${cloud.key} npm start

  A second PC is the same with a data folder of its own: PELLMORA_USER_DATA="${join(homedir(), '.pellmora-second-pc')}"
  Every mail that the cloud would send appears here as its code. Ctrl+C ends it.
`)

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, () => process.exit())
