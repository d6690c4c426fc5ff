// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { addDays } from 'date-fns'
import { afterEach, expect, it, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { shopCatalogue } from '@/garden/shop/shop.ts'
import type { OfferedQuest } from '@/rewards/quests/quests.ts'
import { CoinsCard } from './coins/CoinsCard.tsx'
import { gardenWords } from './places/gardenWords.ts'
import { QuestsCard } from './quests/QuestsCard.tsx'
import { RewardTimeline } from './shop/RewardTimeline.tsx'
import { timelineFill } from './shop/timelineFill.ts'
import { ShowUpStreakCard } from './ShowUpStreakCard.tsx'

afterEach(cleanup)

const ago = (days: number) => dayKey(addDays(new Date(), -days))
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name })
const nothing = () => undefined

test.each([
  ['below the first price', 29, 0],
  ['at the first one', 30, 0],
  ['halfway between the second and the third', 42.5, 1.5 / 12],
  ['at the highest', 1200, 1],
])('the line of rewards fills evenly from stop to stop: %s', (_name, balance, fill) => {
  const prices = shopCatalogue.map(({ price }) => price).toSorted((a, b) => a - b)
  expect(timelineFill(prices, balance)).toBeCloseTo(fill)
})

test.each([
  [1, 45, false, 'Costs 45 coins'],
  [1, 44, true, 'Costs 45 coins'],
  [2, 500, true, 'You hold the most freezes you can'],
])('with %s freezes held and %s coins, buying one is disabled: %s', (held, balance, disabled, title) => {
  const freezes = { held, frozenDays: [], earned: [] }
  render(
    <ShowUpStreakCard
      streak={1}
      best={4}
      freezes={freezes}
      balance={balance}
      pendingFreeze={false}
      busy={false}
      onBuy={nothing}
    />,
  )
  expect(screen.getByText('1 day in a row · best 4')).toBeTruthy()
  expect(button('Buy one for 45')).toMatchObject({ disabled, title })
})

it('shows the last seven days, and promises a freeze only to who holds one', () => {
  const card = (held: number) => (
    <ShowUpStreakCard
      streak={2}
      best={2}
      freezes={{ held, frozenDays: [ago(2), ago(1)], earned: [] }}
      activeDays={[ago(4), ago(3), ago(1)]}
      balance={0}
      pendingFreeze
      busy={false}
      onBuy={nothing}
    />
  )
  const { rerender } = render(card(0))
  const days = screen.getAllByRole('listitem').map(({ title }) => title.slice(5))
  expect(days).toEqual([
    'no activity',
    'no activity',
    'showed up',
    'showed up',
    'covered by a freeze',
    'showed up',
    'not yet today',
  ])
  expect(screen.queryByText(/You missed yesterday/)).toBeNull()
  rerender(card(1))
  expect(screen.getByText(/You missed yesterday/)).toBeTruthy()
})

it('says when the day has paid all it can', () => {
  render(<CoinsCard balance={80} earnedToday={75} pace={12} goal={undefined} />)
  expect(screen.getByText('Today').parentElement?.textContent).toBe('Today60 of 60')
  expect(screen.getByText('Daily limit reached · XP still counts')).toBeTruthy()
  expect(screen.getByText('Everything is within reach')).toBeTruthy()
})

it('offers a quest to claim only while it is done and not claimed', () => {
  const quest = (id: string, target: number, kind: OfferedQuest['kind'] = 'daily'): OfferedQuest => ({
    id,
    theme: 'tasks',
    icon: 'Flag',
    title: id,
    stat: 'tasksDone',
    target,
    kind,
    key: `${id}@today`,
    coins: kind === 'daily' ? 6 : 20,
    xp: 20,
  })
  const onClaim = vi.fn()
  const daily = [quest('claimed', 3), quest('done', 3), quest('open', 4)]
  const mission = quest('mission', 9, 'weekly')
  render(
    <QuestsCard
      daily={daily}
      weekly={[mission]}
      values={{ 'claimed@today': 3, 'done@today': 5, 'open@today': 3, 'mission@today': 9 }}
      earnedToday={57}
      claimed={new Set(['claimed@today'])}
      isBusy={() => false}
      onClaim={onClaim}
    />,
  )
  expect(screen.getByText('Mission this week')).toBeTruthy()
  expect(screen.getByText('3 of 4')).toBeTruthy()
  expect(screen.getByText("3 of 3 · Today's coin limit leaves 3 of 6.")).toBeTruthy()
  expect(screen.getByText("9 of 9 · Today's coin limit leaves 3 of 20.")).toBeTruthy()
  for (const claim of screen.getAllByRole('button', { name: 'Claim' })) fireEvent.click(claim)
  expect(onClaim.mock.calls).toEqual([
    [daily[1], 3],
    [mission, 9],
  ])
})

it('sells only what is available, affordable and not being bought already', () => {
  const onBuy = vi.fn()
  const timeline = (busy: boolean, owned: readonly string[] = [], freezes = 1) => (
    <RewardTimeline
      balance={65}
      pace={10}
      owned={new Set(owned)}
      freezes={freezes}
      busy={busy}
      onBuy={onBuy}
    />
  )
  const { rerender } = render(timeline(false))
  expect(screen.getAllByRole('button', { name: 'Buy' })).toHaveLength(3)
  expect(button('5 to go').disabled).toBe(true)
  expect(screen.getByText('Affordable now')).toBeTruthy()
  expect(screen.getByText('About 3 days')).toBeTruthy()
  rerender(timeline(false, ['room-plant'], 2))
  expect(screen.getAllByRole('button', { name: 'Buy' })).toHaveLength(1)
  expect(screen.getAllByText('Yours')).toHaveLength(2)
  rerender(timeline(true))
  fireEvent.click(screen.getAllByRole('button', { name: 'Buy' })[0]!)
  expect(onBuy).not.toHaveBeenCalled()
})

test('the garden tells how it is in one line', () => {
  const garden = {
    started: true,
    plants: 0,
    thirsty: 0,
    next: null,
    sun: 0,
    giftReady: false,
    land: 0,
    waiting: false,
  }
  expect(gardenWords(undefined)).toBe('A starter pouch and a little plot are waiting.')
  expect(gardenWords(garden)).toBe('')
  expect(gardenWords({ ...garden, plants: 1 })).toBe('1 plant, all happy')
  expect(gardenWords({ ...garden, plants: 3, thirsty: 1 })).toBe('1 flower would love water')
})
