/*
 * Listens to the tracks one after another and holds the measured figures of each against fixed
 * limits.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openListener } from '../../scripts/listen/openListener.ts'

let listener: Awaited<ReturnType<typeof openListener>>

beforeAll(async () => {
  listener = await openListener()
})
afterAll(() => listener?.close())

test('every track plays without a break or a crack, and as loud as the others, also from small speakers', async () => {
  const heard = []
  for (const { id } of listener.tracks) heard.push({ id, ...(await listener.listen(id, 30)) })
  // Without this count an empty list would pass every filter below.
  expect(heard).toHaveLength(12)
  // LUFS at full volume, and dB.
  expect(heard.filter(({ loudness }) => Math.abs(loudness + 22.5) > 2)).toEqual([])
  // Allows -28.5 to -22.5, a wider band than the -24.5 to -20.5 above.
  expect(heard.filter(({ onLaptop }) => Math.abs(onLaptop + 25.5) > 3)).toEqual([])
  expect(heard.filter(({ peak }) => peak > -4)).toEqual([])
  expect(heard.filter(({ step }) => step > 0.15)).toEqual([])
  expect(heard.filter(({ longestSilence }) => longestSilence > 1)).toEqual([])
})
