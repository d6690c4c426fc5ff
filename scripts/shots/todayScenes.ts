import { inOrder, moment, press, seen, send, type Scene } from './scene.ts'

const evening = new Date(2026, 2, 11, 20, 15)
const preview = inOrder(send('pellmora:arrival-preview'), seen('[aria-label="Start of your day"]'))
const card = inOrder(preview, press('Space'))
const arrival = { data: 'week', route: 'tasks', steps: card } as const

export const todayScenes: readonly Scene[] = [
  { ...arrival, name: 'arrival-breath', steps: preview },
  { ...arrival, name: 'arrival-breath-evening', at: evening, steps: preview },
  { ...arrival, name: 'arrival-begin' },
  { ...arrival, name: 'arrival-begin-day', at: new Date(2026, 2, 11, 14, 5) },
  { ...arrival, name: 'arrival-close', at: evening, size: [1000, 700] },
  { ...arrival, name: 'arrival-close-locked', at: evening },
  { ...arrival, name: 'arrival-plan', at: new Date(2026, 2, 12, 8, 20), steps: inOrder(card, press('1', '3')) },
  { ...arrival, name: 'arrival-plan-empty', data: 'empty' },
  { ...arrival, name: 'arrival-fresh', at: new Date(2026, 2, 18, 9, 10) },
  {
    ...arrival,
    name: 'arrival-one-thing',
    at: new Date(2026, 2, 18, 9, 10),
    steps: inOrder(card, press('Enter', '2')),
  },
  {
    ...arrival,
    name: 'arrival-welcome-back',
    steps: seen('[role=status]'),
    storage: {
      arrival_last_day: '2026-03-11',
      arrival_last_seen: String(moment.getTime() - 3 * 3_600_000),
    },
  },
]
