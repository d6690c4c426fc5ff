import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, onTestFinished, test } from 'vitest'
import { cloudFetch, OUT_OF_TIME } from './cloudFetch.ts'

const SILENCE_MS = 400

/** Answers in pieces, one every 100 ms, and then ends or says nothing more. */
async function slowServer(pieces: number, ends: boolean): Promise<string> {
  const server = createServer(async (_request, response) => {
    for (let sent = 0; sent < pieces; sent++) {
      response.write('x')
      await wait(100)
    }
    if (ends) response.end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => void server.close().closeAllConnections())
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/rest/v1/`
}

test('an answer may take as long as it comes, and is given up once the line is silent', async () => {
  const answer = await cloudFetch(await slowServer(8, true), {}, SILENCE_MS)
  expect(await answer.text()).toBe('xxxxxxxx')
  for (const pieces of [0, 2])
    await expect(cloudFetch(await slowServer(pieces, false), {}, SILENCE_MS)).rejects.toThrow(
      `network: ${OUT_OF_TIME}`,
    )
})
