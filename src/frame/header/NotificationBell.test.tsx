// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import type { InboxItem } from '@/friends/groveStore.tsx'
import { NotificationBell } from './NotificationBell.tsx'
import type { GroveNotifications, Notifications } from './notifications.ts'

afterEach(cleanup)

const message = (id: number) => ({
  id,
  timestamp: new Date(),
  title: `Message ${id}`,
  message: '',
  type: 'system' as const,
  subType: 'focus' as const,
})
const props = (change: Partial<Notifications> = {}): Notifications => ({
  tasks: [],
  messages: [],
  enabled: true,
  onDismissMessage: vi.fn(),
  onClearMessages: vi.fn(),
  onOpenTasks: vi.fn(),
  onOpenSettings: vi.fn(),
  grove: null,
  calm: false,
  ...change,
})
const bell = () => screen.getByRole('button', { name: /^Notifications,/ })
const rings = () => bell().hasAttribute('data-ringing')

it('rings when more is waiting, but not in calm hours and not for less', () => {
  const { rerender } = render(<NotificationBell {...props({ messages: [message(1)] })} />)
  expect(rings()).toBe(false)
  rerender(<NotificationBell {...props({ messages: [message(1), message(2)], calm: true })} />)
  expect([bell().getAttribute('aria-label'), rings()]).toEqual(['Notifications, 2 waiting', false])
  rerender(<NotificationBell {...props({ messages: [message(1)] })} />)
  expect(rings()).toBe(false)
  rerender(<NotificationBell {...props({ messages: [message(1), message(3)] })} />)
  expect(rings()).toBe(true)
})

const person = { userId: 'u', name: 'Ada' }
const invite = (itemKind: 'habit' | 'goal'): InboxItem => ({
  id: itemKind,
  kind: 'invite',
  from: person,
  itemId: 'i',
  itemKind,
  title: 'Read',
  at: null,
})
const request: InboxItem = { id: 'r', kind: 'request', ...person, at: null }
const joined: InboxItem = { id: 'j', kind: 'joined', ...person, at: null }

const goalNews = (type: 'ended' | 'removed'): InboxItem => ({
  id: type,
  kind: 'goal',
  notice: { type, itemId: 'i', title: 'Read' },
  at: null,
})

it.each([
  ['a request', request, {}, ['Let them', 'Not now'], ['Let them', 'Not now']],
  ['an invite to a habit', invite('habit'), {}, ['Accept', 'Not now'], ['Not now']],
  [
    'an invite to a goal',
    invite('goal'),
    { onAccept: vi.fn() },
    ['Accept', 'Not now'],
    ['Accept', 'Not now'],
  ],
  ['a goal that cannot be joined here', invite('goal'), {}, ['View'], []],
  ['news', joined, {}, ['Dismiss: Ada joined what you shared.'], []],
  ['news of a goal', { ...joined, title: 'Read' }, {}, ['Dismiss: Ada joined “Read”.'], []],
  [
    'a goal that is no longer shared',
    goalNews('ended'),
    {},
    ['View', 'Dismiss: “Read” is no longer shared. Open it to keep a copy.'],
    [],
  ],
  [
    'a goal that is gone',
    goalNews('removed'),
    {},
    ['Dismiss: You were removed from “Read”. It is no longer on this PC.'],
    [],
  ],
] as const)('offers for %s the answers that fit; a busy Grove takes none', (_, item, more, all, waiting) => {
  const grove: GroveNotifications = {
    items: [item],
    offline: false,
    busy: true,
    onRespond: vi.fn(),
    onOpen: vi.fn(),
    onDismiss: vi.fn(),
    ...more,
  }
  render(<NotificationBell {...props({ grove })} />)
  fireEvent.click(bell())
  const buttons = screen
    .getAllByRole<HTMLButtonElement>('button')
    .filter((button) => button !== bell() && button.textContent !== 'Notification settings')
  expect(buttons.map((button) => button.getAttribute('aria-label') || button.textContent)).toEqual(all)
  expect(buttons.filter((button) => button.disabled).map((button) => button.textContent)).toEqual(waiting)
})

it('keeps who was answered in their place until the panel is left, and nothing that was dismissed', () => {
  const grove = (items: readonly InboxItem[]): GroveNotifications => ({
    items,
    offline: false,
    busy: false,
    onRespond: async () => ({ ok: true }),
    onOpen: vi.fn(),
    onDismiss: vi.fn(),
  })
  const { rerender } = render(<NotificationBell {...props({ grove: grove([joined, request]) })} />)
  fireEvent.click(bell())
  const rows = () => screen.queryAllByRole('listitem').map(({ textContent }) => textContent)
  const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }), { detail: 1 })
  press('Dismiss: Ada joined what you shared.')
  press('Let them')
  rerender(<NotificationBell {...props({ grove: grove([]) })} />)
  expect(rows()).toEqual([expect.stringMatching(/^Ada wants to grow with you/)])
  fireEvent.click(bell())
  fireEvent.click(bell())
  expect(rows()).toEqual([])
})
