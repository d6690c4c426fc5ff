import { inOrder, moment, press, seen, send, type Scene, type Step } from './scene.ts'

const evening = new Date(2026, 2, 11, 20, 15)
const nextMorning = new Date(2026, 2, 12, 8, 20)
const nextWeek = new Date(2026, 2, 18, 9, 10)

const opened = seen('[aria-label="Start of your day"]')
const preview = inOrder(send('pellmora:arrival-preview'), opened)
/** The sun has come up and the words are there. */
const atRest: Step = (page) =>
  page.evaluate(async () => {
    const moving = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1)
    await Promise.all(moving.map(({ finished }) => finished.catch(() => undefined)))
  })
/** Past the breath. */
const card = (...keys: readonly string[]) => inOrder(press('Space', ...keys), atRest)

/** The day of the sample data is one on which the screen has been seen already. */
const arrival = { data: 'week', route: 'tasks', steps: inOrder(preview, card()) } as const

const backAfterHours: Step = async (page) => {
  const time = String(moment.getTime() - 3 * 3_600_000)
  await page.evaluate((seenAt) => {
    localStorage.setItem('arrival_last_seen', seenAt)
    window.dispatchEvent(new Event('focus'))
  }, time)
  await seen('[role=status]')(page)
}

export const todayScenes: readonly Scene[] = [
  { ...arrival, name: 'arrival-breath', steps: preview },
  { ...arrival, name: 'arrival-breath-evening', at: evening, steps: preview },
  { ...arrival, name: 'arrival-begin' },
  { ...arrival, name: 'arrival-begin-day', at: new Date(2026, 2, 11, 14, 5) },
  { ...arrival, name: 'arrival-close', at: evening },
  { ...arrival, name: 'arrival-close-small', at: evening, size: [1000, 700] },
  { ...arrival, name: 'arrival-plan', at: nextMorning, steps: inOrder(opened, card('1', '3')) },
  { ...arrival, name: 'arrival-plan-empty', data: 'empty' },
  { ...arrival, name: 'arrival-fresh', at: nextWeek, steps: inOrder(opened, card()) },
  {
    ...arrival,
    name: 'arrival-one-thing',
    at: nextWeek,
    steps: inOrder(opened, card(), press('Enter', '2'), atRest),
  },
  {
    ...arrival,
    name: 'arrival-welcome-back',
    storage: { arrival_last_day: '2026-03-11', arrival_last_active: '2026-03-11' },
    steps: backAfterHours,
  },
]
