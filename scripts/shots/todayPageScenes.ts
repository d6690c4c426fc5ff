import { runningSession } from './focusScenes.ts'
import { click, clickText, inOrder, type Scene } from './scene.ts'

const atHour = (hours: number, minutes: number) => new Date(2026, 2, 11, hours, minutes)

const today = { data: 'week', route: '' } as const
const evening = { ...today, at: atHour(19, 20) } as const
/** Something else first: the choir sings. */
const closing = inOrder(clickText('Something else'), click('Close your day'))
const small = [1000, 700] as const

export const todayPageScenes: readonly Scene[] = [
  { ...today, name: 'today-morning', at: atHour(8, 10) },
  { ...today, name: 'today-noon', at: atHour(12, 5), size: [1440, 900] },
  { ...evening, name: 'today-evening', size: [1920, 1080] },
  { ...today, name: 'today-narrow', size: [720, 1500] },
  { ...today, name: 'today-whole', size: [1280, 1700] },
  { ...today, name: 'today-arranging', steps: click('Customize') },
  { ...evening, name: 'today-closing', steps: closing },
  {
    ...evening,
    name: 'today-carrying',
    steps: inOrder(closing, click('Next')),
  },
  // After those that close the day: it stays closed, as on every PC.
  {
    ...today,
    name: 'today-night',
    at: atHour(23, 10),
    storage: {
      dashboard_day_closed: '2026-03-11',
      'user-profile': { name: 'Mathilde', mission: 'Make things that people keep for a long time.' },
    },
  },
  { ...today, name: 'today-small', size: small },
  { ...today, name: 'today-focusing', storage: runningSession },
  { ...today, name: 'today-empty', data: 'empty' },
  { ...today, name: 'today-empty-small', data: 'empty', size: small },
  { ...today, name: 'today-heavy', data: 'heavy' },
]
