import { spawn, type ChildProcess } from 'node:child_process'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

export type CloudAddresses = { readonly url: string; readonly key: string; readonly database: string }

export type CloudKeeper = {
  readonly address: string
  start(): Promise<CloudAddresses>
  close(): Promise<void>
}

/** Answers where the one cloud of a test run is, and starts it when the first test asks. */
export async function openCloudKeeper(): Promise<CloudKeeper> {
  let cloud: ChildProcess | undefined
  let started: Promise<CloudAddresses> | undefined

  const spawnCloud = () =>
    new Promise<CloudAddresses>((resolve, reject) => {
      // It logs every refusal as an error, and tests provoke many.
      const output = process.env.PELLMORA_CLOUD_LOG ? 'inherit' : 'ignore'
      cloud = spawn(process.execPath, ['--import', 'tsx', 'cloud/forTests.ts'], {
        stdio: ['ignore', output, output, 'ipc'],
      })
      cloud.once('message', (addresses) => resolve(addresses as CloudAddresses))
      cloud.once('exit', () => reject(new Error('The cloud did not start. PELLMORA_CLOUD_LOG=1 tells why.')))
    })

  const start = () => (started ??= spawnCloud())

  const server = createServer((_request, response) => {
    start().then(
      (addresses) => response.end(JSON.stringify(addresses)),
      (error: Error) => response.writeHead(500).end(error.message),
    )
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    start,
    async close() {
      server.close()
      if (!cloud || cloud.exitCode !== null) return
      const ended = new Promise((resolve) => cloud?.once('exit', resolve))
      cloud.disconnect()
      await ended
    },
  }
}
