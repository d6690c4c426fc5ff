/*
 * Puts askAssistant before a real local server that records the paths it is asked for, so that
 * requests which must not happen show up too.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { askAssistant } from './assistant.ts'

test('the assistant is asked plainly, at web addresses only, and never followed elsewhere', async () => {
  const asked: string[] = []
  const server = createServer(({ url = '', headers }, response) => {
    asked.push(url)
    // Cookies or credentials would turn the answer into 500, so the 200 below shows that none came
    // along.
    const status = url.startsWith('/moved') ? 302 : headers.cookie || headers.authorization ? 500 : 200
    response.writeHead(status, { location: '/elsewhere' }).end('{"models":[]}')
  }).listen(0, '127.0.0.1')
  onTestFinished(() => void server.close())
  await once(server, 'listening')
  const place = `127.0.0.1:${(server.address() as AddressInfo).port}`

  expect(await askAssistant(`http://${place}//`)).toBe(200)
  expect(await askAssistant(`http://${place}/moved`)).toBe(302)
  for (const address of [
    `http://me:secret@${place}`,
    `file://${place}`,
    place,
    '',
    null,
    'http://127.0.0.1:1',
  ])
    expect(await askAssistant(address)).toBeNull()
  // Both trailing slashes are cut, /elsewhere was never fetched, and no refused address got as far
  // as the server.
  expect(asked).toEqual(['/api/tags', '/moved/api/tags'])
})
