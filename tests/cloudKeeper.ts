import { spawn, type ChildProcess } from 'node:child_process'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

export type CloudAddresses = { readonly url: string; readonly key: string; readonly database: string }

/** Answers where the one cloud of a test run is, and starts it when the first test asks. */
export async function openCloudKeeper(): Promise<{ address: string; close(): Promise<void> }> {
  let cloud: ChildProcess | undefined
  let started: Promise<CloudAddresses> | undefined

  const start = () =>
    new Promise<CloudAddresses>((resolve, reject) => {
      // It logs every refusal as an error, and tests provoke many.
      const output = process.env.PELLMORA_CLOUD_LOG ? 'inherit' : 'ignore'
      cloud = spawn(process.execPath, ['--import', 'tsx', 'cloud/forTests.ts'], {
        stdio: ['ignore', output, output, 'ipc'],
      })
      cloud.once('message', (addresses) => resolve(addresses as CloudAddresses))
      cloud.once('exit', () => reject(new Error('The cloud did not start. PELLMORA_CLOUD_LOG=1 tells why.')))
    })

  const server = createServer((_request, response) => {
    started ??= start()
    started.then(
      (addresses) => response.end(JSON.stringify(addresses)),
      (error: Error) => response.writeHead(500).end(error.message),
    )
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      server.close()
      if (!cloud || cloud.exitCode !== null) return
      const ended = new Promise((resolve) => cloud?.once('exit', resolve))
      cloud.disconnect()
      await ended
    },
  }
}
