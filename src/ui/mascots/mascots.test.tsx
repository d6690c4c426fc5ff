// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { validAvatar } from '@bridge/groveRules.ts'
import { AvatarPicture } from '../icons/AvatarPicture.tsx'
import { mascotAvatars, mascotValue } from './mascots.tsx'

afterEach(cleanup)

test('friends can have every mascot on their card', () => {
  expect(mascotAvatars).toHaveLength(12)
  expect(mascotAvatars.filter(({ id }) => !validAvatar(mascotValue(id)))).toEqual([])
})

test.each([
  ['mascot:owl', '[role=img][aria-label=Owl] svg'],
  ['data:image/webp;base64,AA', 'img[alt=""]'],
  ['./avatars/avatar1.gif', 'img[alt=""]'],
  ['mascot:dragon', '[data-fallback]'],
  ['https://example.com/who-looks.png', '[data-fallback]'],
  ['//example.com/who-looks.png', '[data-fallback]'],
  ['', '[data-fallback]'],
  [null, '[data-fallback]'],
])('the avatar %j is shown by %s', (value, shown) => {
  const { container } = render(<AvatarPicture value={value} fallback={<i data-fallback />} />)
  expect(container.querySelectorAll(shown)).toHaveLength(1)
  expect(container.childElementCount).toBe(1)
})
