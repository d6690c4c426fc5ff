/*
 * Checks how the user's playlist is stepped through, cleaned and grouped, with small made-up
 * tracks.
 */
import { expect, it } from 'vitest'
import { nextUserTrack, resolveTrack, sanitizeMusicSettings, trackGroups, type UserTrack } from './tracks.ts'

const own = (id: string, src = 'data:audio/mpeg;base64,AA'): UserTrack => ({
  id,
  name: id,
  src,
  type: 'file',
})
const playlist = [own('a'), own('b'), own('c')]
const softRain = { id: 'builtin:rain', name: 'Soft rain', type: 'builtin' }

// After c, index 3 wraps to 0. A built-in track is not found among the user's, and its -1 plus 1
// also gives the first.
it.each([
  ['a', 'b'],
  ['c', 'a'],
  ['builtin:rain', 'a'],
])('after %s comes %s', (current, next) => {
  expect(nextUserTrack(playlist, current)?.id).toBe(next)
})

it('has nothing to follow an empty playlist', () => {
  expect(nextUserTrack([], 'a')).toBeUndefined()
})

// The retired track is filtered out first, so the current choice no longer resolves and falls back
// to the default.
it('drops what cannot be played from stored settings, and a choice that went with it', () => {
  const retired = own('old', 'app://page/music/piano.mp3')
  expect(
    sanitizeMusicSettings({ playlist: [own('a'), null, { id: 'x' }, retired], currentTrack: retired }),
  ).toEqual({ playlist: [own('a')], currentTrack: softRain })
  expect(sanitizeMusicSettings({ playlist: 'nonsense', currentTrack: null })).toEqual({
    playlist: [],
    currentTrack: softRain,
  })
})

it('lists what there is', () => {
  const shelves = (tracks: unknown) => trackGroups(tracks).map(({ key, tracks: { length } }) => [key, length])
  // A group without tracks is left out, so there is no third shelf here.
  expect(shelves([])).toEqual([
    ['lofi', 8],
    ['ambient', 4],
  ])
  expect(shelves(playlist)).toContainEqual(['yours', 3])
  expect(resolveTrack({ id: 'b' }, playlist).name).toBe('b')
})
