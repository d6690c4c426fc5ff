// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router-dom'
import { expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { HabitsProvider } from '../habitsStore.tsx'
import { useHabitInvite } from './useHabitInvite.ts'

vi.mock('@/friends/groveStore.tsx', () => ({
  useGrove: () => ({
    inbox: [{ kind: 'invite', itemKind: 'habit', itemId: 'item', from: { name: 'Ada' } }],
    inboxLoaded: true,
  }),
}))

const wrapper = ({ children }: { readonly children: ReactNode }) => (
  <MemoryRouter initialEntries={['/habits?invite=item']}>
    <HabitsProvider>{children}</HabitsProvider>
  </MemoryRouter>
)

test('the habit of a join that got no answer stays, once; that of a refused join goes', async () => {
  const database = await openPageDatabase()
  const respondInvite = vi.fn()
  Object.assign(window.AppBridge!, { social: { status: vi.fn(), respondInvite } })
  const { result } = renderHook(useHabitInvite, { wrapper })
  for (const [title, code, left] of [
    ['Read', 'offline', [{ title: 'Read' }]],
    ['Read more', 'offline', [{ title: 'Read more' }]],
    ['Read more', 'not_found', []],
  ] as const) {
    respondInvite.mockResolvedValueOnce({ ok: false, error: { code, message: '' } })
    await act(() => result.current.join({ title }))
    expect(await database.query('SELECT title FROM habits')).toEqual(left)
  }
})
