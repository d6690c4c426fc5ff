import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { cueLevel } from '../../src/sound/cues/cueRenderer.ts'
import { eventually } from './eventually.ts'
import { choose, pick, press, slide, turn, type, typeTime, type RowAction } from './settingRows.ts'
import {
  begin,
  change,
  end,
  focusSession,
  look,
  music,
  open,
  ownMusic,
  page,
  query,
  sidebar,
  start,
  startSession,
} from './witnessedApp.ts'

const textOf = (selector: string) => page.$eval(selector, (element) => element.textContent)
const matchIn = async (selector: string, pattern: RegExp) => pattern.exec((await textOf(selector)) ?? '')?.[0]

const sessionLength = (kind: 'focus' | 'break') => async () => {
  await startSession(kind)
  return matchIn('[data-nav="focus"]', /\d+ min left/)
}

/** Whether a cue is heard when this happens. */
const hears = (happening: () => Promise<unknown>) => async () => {
  await look(() => void (window.witness.cues = []))
  await happening()
  return look(() => (window.witness.cues.length > 0 ? 'a cue' : 'silence'))
}
const nudgeAfter = (period: number) => page.evaluate((minutes) => window.witness.passMinutes(minutes), period)

const bell = () => page.$eval('[aria-label^="Notifications,"]', (button) => button.ariaLabel)
/** Whether the bell has a message once this many minutes have passed. */
const nudge = (period: number) => async () => {
  await nudgeAfter(period)
  await page.$eval('[aria-label^="Notifications,"]', (button) => {
    if (button.ariaExpanded !== 'true') (button as HTMLElement).click()
  })
  const panel = await page.waitForSelector('[role="dialog"][aria-label="Notifications"]')
  return panel!.evaluate((list) => (list.textContent.includes('Messages') ? 'a nudge' : 'no nudge'))
}

/** What stands beside an item of the sidebar: nothing, or what says that it wants attention. */
const mark = (item: string) => async () => {
  const text = await page.$eval(
    `[data-nav="${item}"]`,
    (row) => row.querySelector('span > span[aria-hidden]')?.textContent,
  )
  return text === undefined ? 'nothing' : text || 'dot'
}
/** The look of the window before bedtime. */
const light = () =>
  look(() => (getComputedStyle(document.documentElement).filter === 'none' ? 'plain' : 'warm'))
/** What comes of so many minutes at the screen after a break. */
const workFor = (minutes: number) => async () => {
  await page.evaluate(async (time) => {
    window.dispatchEvent(new Event('pellmora:break-taken'))
    window.witness.workFor(time)
    await new Promise((drawn) => setTimeout(drawn, 50))
  }, minutes)
  return (await page.$('::-p-text(Time for a short break)')) ? 'a reminder' : 'no reminder'
}

const musicVolume = () => look(() => window.witness.music?.volume.toFixed(2))

type Effect = readonly [
  row: string,
  act: RowAction,
  sees: () => Promise<string | number | null | undefined>,
  before: string | number,
  after: string | number,
  circumstances?: {
    /** Stored before the application starts, where the usual settings would not show the change. */
    readonly given?: object
    /** The screen on which the user sees it; the tasks when left out. */
    readonly on?: string
    readonly first?: () => Promise<unknown>
  },
]

const writing = () =>
  look(() => (Number(/\d+/.exec(getComputedStyle(document.body).color)) > 127 ? 'light' : 'dark'))
const buttonColor = () =>
  page
    .locator('::-p-aria([name="New task"][role="button"])')
    .map((button) => getComputedStyle(button).getPropertyValue('--primary-rgb').trim())
    .wait()
const firstWeekday = async () => (await textOf('[title="Open this day"]'))?.slice(0, 3)
const doneTasks = async () => {
  const rows = (await query("SELECT title FROM tasks WHERE status = 'completed'")) as { title: string }[]
  return rows.map(({ title }) => title).join() || 'none'
}
/** Until its completion is noted down, which comes after the cue. */
const finishTask = async () => {
  const completions = () => query('SELECT id FROM task_completions')
  const { length } = (await completions()) as readonly unknown[]
  await page.locator('li:not([data-leaving]) > div > [aria-label^="Mark"][aria-label$="done"]').click()
  await eventually(async () => expect(await completions()).toHaveLength(length + 1))
}
const clickSwitch = () => page.locator('[data-setting="focus-lines"] [role="switch"]').click()
const sampleLevel = async () => {
  await page.locator('[data-setting="volume"] ::-p-aria([name="Test"][role="button"])').click()
  return look(() => window.witness.cues.at(-1)?.toFixed(3))
}
const quietAfternoon = { notifications: { quiet: { enabled: false, from: '14:00', to: '16:00' } } }
const noTopics = { notifyAboutHabits: false, notifyAboutFocusTasks: false, notifyAboutGoals: false }
const evening = (bedtime: string, enabled = true) => ({
  wellness: { windDown: { enabled, bedtime, leadMin: 45 } },
})
const silent = (category: string) => ({ soundCategories: { [category]: false } })

const effects: readonly Effect[] = [
  ['theme', choose('Light'), writing, 'light', 'dark'],
  ['accent', press('label[title^="Teal water"]'), buttonColor, '224, 87, 47', '28, 154, 176'],
  ['timefmt', choose('24-hour'), () => matchIn('main', /3 PM|15:00/), '3 PM', '15:00', { on: '/calendar' }],
  ['weekstart', choose('Sunday'), firstWeekday, 'Mon', 'Sun', { on: '/calendar' }],
  [
    'work-hours',
    typeTime('Work starts', '0730AM'),
    () => page.$eval('[data-today] [aria-label^="Day load"]', (load) => load.ariaLabel),
    'Day load: 1h planned of 9h available',
    'Day load: 1h planned of 10h 30m available',
    { on: '/calendar' },
  ],
  ['sidebar-mode', choose('Always expanded'), sidebar, 'rail', 'wide'],
  ['sidebar-mode', choose('Auto-hide'), sidebar, 'rail', 'hidden'],
  ['sidebar-counts', turn, mark('tasks'), 'dot', '1'],
  [
    'ext-sidebar',
    turn,
    async () => ((await page.$('[data-nav="extensions"]')) ? 'shown' : 'gone'),
    'shown',
    'gone',
  ],
  ['quiet', turn, mark('tasks'), 'dot', 'nothing', { given: quietAfternoon }],
  ['breaks', turn, workFor(55), 'a reminder', 'no reminder'],
  ['breaks-every', choose('20 min'), workFor(25), 'no reminder', 'a reminder'],
  ['wind', turn, light, 'plain', 'warm', { given: evening('15:30', false) }],
  ['bedtime', typeTime('Bedtime', '0330PM'), light, 'plain', 'warm', { given: evening('23:00') }],
  ['wind-lead', pick('90'), light, 'plain', 'warm', { given: evening('16:15') }],
  ['task-lead', pick('30'), bell, 'Notifications, 1 waiting', 'Notifications, none waiting'],
  ['notif', turn, bell, 'Notifications, 1 waiting', 'Notifications, none waiting'],
  [
    'motivate',
    turn,
    nudge(60),
    'no nudge',
    'a nudge',
    { given: { motivationalNotificationsEnabled: false } },
  ],
  ['motivate-every', pick('25'), nudge(25), 'no nudge', 'a nudge'],
  ['motivate-topics', choose('Goals'), nudge(60), 'no nudge', 'a nudge', { given: noTopics }],
  ['focus-len', type('45'), sessionLength('focus'), '25 min left', '45 min left'],
  ['short-break', type('8'), sessionLength('break'), '5 min left', '8 min left'],
  ['autodel', turn, doneTasks, 'Water the fern', 'none'],
  [
    'autodel-after',
    pick('2'),
    doneTasks,
    'Water the fern',
    'none',
    { given: { autoDeleteDoneTasks: true, autoDeleteDoneTasksHours: 5 } },
  ],
  ['music-on', turn, music, 60, 'silence', { given: ownMusic, first: focusSession }],
  [
    'music',
    press('label:has(+ span + [aria-label="Remove Harbour"]) input'),
    music,
    60,
    90,
    { given: ownMusic, first: focusSession },
  ],
  ['music-volume', slide, musicVolume, '0.40', '0.44', { given: ownMusic, first: focusSession }],
  [
    'volume',
    slide,
    sampleLevel,
    cueLevel(0.5).toFixed(3),
    cueLevel(0.55).toFixed(3),
    { on: '/settings?row=volume' },
  ],
  ['sound', turn, hears(focusSession), 'silence', 'a cue', { given: { soundEnabled: false } }],
  ['sound-focus', turn, hears(focusSession), 'silence', 'a cue', { given: silent('focus') }],
  ['sound-wins', turn, hears(finishTask), 'silence', 'a cue', { given: silent('wins') }],
  [
    'sound-notifications',
    turn,
    hears(() => nudgeAfter(60)),
    'silence',
    'a cue',
    { given: silent('notifications') },
  ],
  ['sound-ui', turn, hears(clickSwitch), 'silence', 'a cue', { on: '/settings?row=focus-lines' }],
]

beforeAll(start)
afterAll(end)

describe('a changed setting takes effect', () => {
  for (const [row, act, sees, before, after, { given = {}, on = '/tasks', first } = {}] of effects)
    it(`${row}: ${before} becomes ${after}`, async () => {
      const shows = (what: unknown) => eventually(async () => expect(await sees()).toEqual(what))
      await begin(given)
      await open(on)
      await first?.()
      await shows(before)
      await change(row, act)
      await open(on)
      await shows(after)
    })
})
