import { join } from 'node:path'
import { expect, test } from 'vitest'
import { newAccount, theCloud, type TestAccount } from '../cloud.ts'
import { fill, openPc, openSettings, press, seen, signIn } from './cloudPc.ts'
import { patience } from './eventually.ts'
import type { RunningApp } from './launchApp.ts'

const go = ({ page }: RunningApp, route: string) =>
  page.evaluate((hash) => void (location.hash = hash), `#/${route}`)
const rows = ({ page }: RunningApp, sql: string) =>
  page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
/** Otherwise the news comes with the next regular look at the cloud. */
const refresh = ({ page }: RunningApp) =>
  page.evaluate(async () => void (await window.AppBridge!.invoke('social:refresh', {})))
const tick = ({ page }: RunningApp, name: string) =>
  page.locator(`::-p-aria([name="${name}"][role="checkbox"])`).click()

/** Where everything that can be pressed stands, except on the row of the step that is done meanwhile. */
const buttonPlaces = ({ page }: RunningApp): Promise<Readonly<Record<string, string>>> =>
  page.$$eval('main button', (buttons) =>
    Object.fromEntries(
      buttons
        .filter((button) => !button.closest('li')?.textContent.includes('Buy boots'))
        .map((button) => {
          const { x, y } = button.getBoundingClientRect()
          return [(button.ariaLabel ?? button.textContent).replace(/\d/g, ''), `${x} ${y}`]
        }),
    ),
  )

/** Somebody with an account and a Grove card. */
async function openFriend(
  name: string,
  account: TestAccount | Promise<TestAccount> = newAccount(),
): Promise<RunningApp> {
  const [app, { email, password }] = await Promise.all([openPc(), account])
  await app.page.evaluate(async (user) => void (await window.AppBridge!.invoke('auth:signIn', user)), {
    email,
    password,
  })
  await go(app, 'grove')
  await fill(app, 'Name friends will see', name)
  await press(app, 'Start my grove')
  await seen(app, 'Your grove is quiet.')
  return app
}

/** Answers what has come through the bell. */
async function answer(app: RunningApp, news: string, choice: string): Promise<void> {
  await refresh(app)
  await app.page.locator('button[aria-label^="Notifications"]').click()
  await seen(app, news)
  await press(app, choice)
  // The bell closes by itself when another screen opens, which an Escape would then close.
  if (choice !== 'Accept') await app.page.keyboard.press('Escape')
}

/** From nobody to friends both ways. */
async function befriend(ada: RunningApp, bo: RunningApp): Promise<void> {
  const code = await bo.page.$eval('output', (output) => output.textContent)
  await press(ada, 'Add a friend')
  await ada.page.keyboard.type(code)
  await ada.page.keyboard.press('Enter')
  await press(ada, 'Grow with')
  await seen(ada, 'Requested. Bo chooses whether to say yes.')
  await press(ada, 'Done')

  await answer(bo, 'Ada wants to grow with you.', 'Let them')
  await bo.page.locator('::-p-text(Growing with you \\(1\\))').click()
  await press(bo, 'Grow with')
  await answer(ada, 'Bo wants to grow with you.', 'Let them')
  await refresh(bo)
}

const adasPlans = [
  `INSERT INTO habits (id, title, tiny_version, schedule_type, status, created_at)
   VALUES ('read', 'Read', 'One page', 'daily', 'active', '2026-01-01T08:00:00.000Z')`,
  `INSERT INTO goals (id, title, status, created_at, updated_at)
   VALUES ('coast', 'Walk the coast path', 'active', '2026-01-01T08:00:00.000Z', '2026-01-01T08:00:00.000Z')`,
  `INSERT INTO goal_phases (id, goal_id, title, order_index, created_at)
   VALUES ('first', 'coast', 'The first bay', 0, '2026-01-01T08:00:00.000Z')`,
  `INSERT INTO goal_steps (id, goal_id, phase_id, title, order_index, created_at) VALUES
     ('boots', 'coast', 'first', 'Buy boots', 0, '2026-01-01T08:00:00.000Z'),
     ('map', 'coast', 'first', 'Find a map', 1, '2026-01-01T08:00:00.000Z')`,
]

const checkIn = (since: string) =>
  `INSERT INTO habit_logs (id, habit_id, day, kind, completed_at)
   SELECT '${since}', id, date('now', 'localtime', '${since}'), 'done', datetime('now', '${since}') FROM habits`

async function shareCoastPath(ada: RunningApp, bo: RunningApp): Promise<void> {
  await go(ada, 'goals/coast')
  await press(ada, 'Share with friends')
  await press(ada, 'Share')
  await tick(ada, 'Invite Bo')
  await press(ada, 'Send invite')
  await answer(bo, 'Ada invited you to grow a goal together: Walk the coast path.', 'Accept')
}

test('two friends find each other, keep a habit and share a goal', async () => {
  const [ada, bo] = await Promise.all([openFriend('Ada'), openFriend('Bo')])
  for (const sql of adasPlans) await rows(ada, sql)
  await befriend(ada, bo)

  await press(ada, 'Open Bo')
  await press(ada, 'Send a leaf')
  await press(ada, 'Proud of you')
  await seen(ada, 'Sent')
  await press(ada, 'Done')
  await answer(bo, 'Ada sent you a leaf: Proud of you.', 'Dismiss: Ada sent you a leaf: Proud of you.')

  await go(ada, 'habits/read')
  await press(ada, 'Invite a friend')
  await tick(ada, 'Invite Bo')
  await press(ada, 'Send invite')
  await seen(ada, 'Invited Bo.')
  await answer(bo, 'Ada invited you to grow a habit together: Read.', 'Accept')
  await fill(bo, 'After I…', 'brush my teeth')
  for (const choice of ['Back', 'Back', 'Back', 'Keep editing', 'Skip', 'Next']) await press(bo, choice)
  await press(bo, 'Next')
  await press(bo, 'Next')
  await press(bo, 'Join this habit')
  await seen(bo, "You're growing this with Ada now.")
  // Both have read yesterday, too, but not together yet.
  await rows(ada, checkIn('-0 days'))
  for (const friend of [ada, bo]) await rows(friend, checkIn('-1 days'))
  await press(bo, 'Check in Read')
  await seen(ada, 'Checked in today')
  await seen(ada, '1 day together')

  await shareCoastPath(ada, bo)

  // Narrow, where a step takes two lines.
  await ada.page.setViewport({ width: 1000, height: 700 })
  await refresh(ada)
  await seen(ada, 'Shared · 2')
  await ada.page.focus(`[aria-label^='Assign "Find a map"']`)
  await ada.page.keyboard.press('Enter')
  await ada.page.waitForSelector('[role=menu] :focus')
  await ada.page.keyboard.press('b')
  await ada.page.keyboard.press('Enter')
  await bo.page.waitForSelector(`[aria-label^='Assign "Find a map": You']`)
  const before = await buttonPlaces(ada)
  await press(bo, 'Mark "Buy boots" done')
  await seen(ada, 'Done by Bo')
  expect(await buttonPlaces(ada)).toMatchObject(before)

  // A form saves what was changed in it, and takes back nothing that has come while it was open.
  await press(ada, 'Edit')
  await fill(ada, 'Goal title', 'Walk the whole coast')
  await rows(bo, `UPDATE goals SET why = 'For the sea air'`)
  await seen(ada, 'For the sea air')
  await press(ada, 'Save')
  await seen(bo, 'Walk the whole coast')

  // Friends see what was finished in Tasks, where the goal's page is not open.
  await press(ada, 'Tasks')
  await seen(ada, 'Sent to Tasks')
  await go(ada, 'tasks')
  await ada.page.locator('main button[aria-label^="Walk the whole coast:"]').click()
  await press(ada, 'Mark "Find a map" done')
  await seen(bo, 'Done by Ada')

  await go(ada, 'profile')
  await press(ada, 'Edit profile')
  await fill(ada, 'Name', 'Ada Lovelace')
  await press(ada, 'Save profile')
  await seen(bo, 'Ada Lovelace')

  await press(bo, 'Leave')
  await press(bo, 'Leave and keep a copy')
  await seen(bo, 'You left. A copy of this goal is yours now.')
  expect(await rows(bo, 'SELECT title, why, shared_id FROM goals')).toEqual([
    { title: 'Walk the whole coast', why: 'For the sea air', shared_id: null },
  ])
  expect(await rows(bo, 'SELECT title, done FROM goal_steps ORDER BY order_index')).toEqual([
    { title: 'Buy boots', done: 1 },
    { title: 'Find a map', done: 0 },
  ])
}, 240_000)

test('a shared goal comes through a restore, a sign-out and its end once and whole', async () => {
  const account = await newAccount()
  const [ada, bo] = await Promise.all([openFriend('Ada', account), openFriend('Bo')])
  const chooseBackup = () =>
    ada.page.evaluate(
      (file) => window.AppBridge!.invoke('test-dialog-answer', file),
      join(ada.userData, 'backup.json'),
    )
  const ownThings = [
    `UPDATE goals SET category = 'Health'`,
    `UPDATE habits SET goal_id = 'coast'`,
    `INSERT INTO tasks (id, title, created_at) VALUES ('shop', 'Find a map', '2026-01-01T08:00:00.000Z')`,
    `UPDATE goal_steps SET task_id = 'shop' WHERE id = 'map'`,
  ]
  for (const sql of [...adasPlans, ...ownThings]) await rows(ada, sql)
  await chooseBackup()
  await ada.page.evaluate(() => window.AppBridge!.backupData({ local: {} }))
  await befriend(ada, bo)
  await shareCoastPath(ada, bo)

  await press(bo, 'Mark "Buy boots" done')
  await rows(
    bo,
    `INSERT INTO goal_steps (id, goal_id, shared_id, phase_id, title, order_index)
     SELECT 'tent', goal_id, shared_id, id, 'Borrow a tent', 2 FROM goal_phases`,
  )
  await seen(ada, 'Done by Bo')
  await seen(ada, 'Borrow a tent')

  await openSettings(ada, 'data')
  await chooseBackup()
  await press(ada, 'Restore from a file')
  await Promise.all([ada.page.waitForNavigation(), press(ada, 'Choose a backup file')])

  await openSettings(ada)
  await press(ada, 'Sign out')
  await seen(ada, 'Shared goals leave this PC and return with your next sign-in.')
  await press(ada, 'Keep data on this PC')
  await seen(ada, 'Your data is still on this PC.')
  expect(await rows(ada, 'SELECT id FROM goals')).toEqual([])
  await signIn(ada, account.email, account.password)

  await go(ada, 'goals')
  await ada.page.locator('main ::-p-text(Walk the coast path)').click()
  await seen(ada, 'Done by Bo')
  await press(ada, 'Stop sharing')
  await ada.page.locator('[role=dialog] ::-p-aria([name="Stop sharing"][role="button"])').click()
  await seen(ada, 'You stopped sharing. The goal is yours again.')
  await press(bo, 'Keep a copy')
  await seen(bo, 'A copy of this goal is yours now.')

  const goals = `SELECT title, shared_id, category, (SELECT count(*) FROM habits WHERE goal_id = goals.id) AS habits
    FROM goals`
  const steps = `SELECT title, done, task_id FROM goal_steps ORDER BY order_index`
  const goal = { title: 'Walk the coast path', shared_id: null }
  expect(await rows(ada, goals)).toEqual([{ ...goal, category: 'Health', habits: 1 }])
  expect(await rows(bo, goals)).toEqual([{ ...goal, category: null, habits: 0 }])
  // A partner's tick is open again in a copy.
  for (const [app, done, task_id] of [
    [ada, 0, 'shop'],
    [bo, 1, null],
  ] as const)
    expect(await rows(app, steps)).toEqual([
      { title: 'Buy boots', done, task_id: null },
      { title: 'Find a map', done: 0, task_id },
      { title: 'Borrow a tent', done: 0, task_id: null },
    ])
}, 240_000)

test('a goal that is shared on one PC stays open on the other, with the step half typed in it', async () => {
  const account = await newAccount()
  const desk = await openFriend('Ada', account)
  for (const sql of adasPlans) await rows(desk, sql)
  await rows(
    desk,
    `INSERT INTO goal_phases (id, goal_id, title, order_index) VALUES ('last', 'coast', 'The cape', 1)`,
  )
  const laptop = await openPc()
  await signIn(laptop, account.email, account.password)
  const laptopHas = (goal: object) =>
    expect
      .poll(async () => {
        await laptop.page.evaluate(() => window.AppBridge!.sync.now())
        return rows(
          laptop,
          'SELECT shared_id IS NOT NULL AS shared, (SELECT count(*) FROM goal_phases) AS milestones FROM goals',
        )
      })
      .toEqual([goal])
  await laptopHas({ shared: 0, milestones: 2 })

  await go(laptop, 'goals/coast')
  await laptop.page.locator('main ::-p-text(The cape)').click()
  await seen(laptop, 'Milestone 2 of 2')
  await laptop.page.locator('[aria-label="New step"]').click()
  await laptop.page.keyboard.type('Pack a ')

  await go(desk, 'goals/coast')
  await press(desk, 'Share with friends')
  await press(desk, 'Share')
  await seen(desk, 'Shared · 1')
  await desk.page.evaluate(() => window.AppBridge!.sync.now())
  await laptopHas({ shared: 1, milestones: 2 })
  await seen(laptop, 'Shared · 1')
  await laptop.page.keyboard.type('tent')
  await laptop.page.keyboard.press('Enter')
  const added = `SELECT phase.title FROM goal_steps AS step JOIN goal_phases AS phase ON phase.id = phase_id
    WHERE step.title = 'Pack a tent'`
  await expect.poll(() => rows(desk, added)).toEqual([{ title: 'The cape' }])
}, 240_000)

test('what is hidden from friends stays hidden, whatever is reset or restored', async () => {
  const account = await newAccount()
  const ada = await openFriend('Ada', account)
  const friendsSee = async (fields: readonly string[]) => {
    const { sql } = await theCloud()
    const seenNow = async () => {
      const [card] = await sql`SELECT data FROM social_snapshots WHERE user_id = ${account.userId}`
      return Object.keys((card?.data as object | undefined) ?? { nothing: 'yet' }).toSorted()
    }
    await expect.poll(seenNow, { timeout: patience }).toEqual(fields)
  }
  const chooseBackup = () =>
    ada.page.evaluate(
      (file) => window.AppBridge!.invoke('test-dialog-answer', file),
      join(ada.userData, 'backup.json'),
    )
  const tickAll = async (...names: readonly string[]) => {
    await openSettings(ada, 'grove-visible')
    for (const name of names) await tick(ada, name)
  }
  const turn = async (row: string) => {
    await openSettings(ada, row)
    await ada.page.locator(`[data-setting=${row}] [role=switch]`).click()
  }

  await friendsSee(['shelf', 'showUpWeek', 'since'])
  await tickAll('My level')
  await friendsSee(['level', 'shelf', 'showUpWeek', 'since'])
  await tick(ada, 'My level')
  await friendsSee(['shelf', 'showUpWeek', 'since'])
  // Before the page has made a new card.
  await tick(ada, 'My level')
  await friendsSee(['level', 'shelf', 'showUpWeek', 'since'])
  await openSettings(ada, 'data')
  await chooseBackup()
  await press(ada, 'Back up to a file')
  await seen(ada, 'Backup saved')
  await tickAll('My level', 'My badge shelf', 'The month I started')
  await friendsSee(['showUpWeek'])

  // Each time something new is shown, which tells that the page has looked again at all of it.
  await turn('grove-native')
  await press(ada, 'Reset this section')
  await tickAll('Focus time this week')
  await friendsSee(['focusWeekMinutes', 'showUpWeek'])
  await turn('grove-native')
  await turn('focus-lines')
  await press(ada, 'Reset all settings')
  await tickAll('What I am becoming')
  await friendsSee(['focusWeekMinutes', 'identity', 'showUpWeek'])

  await openSettings(ada, 'data')
  await chooseBackup()
  await press(ada, 'Restore from a file')
  await Promise.all([ada.page.waitForNavigation(), press(ada, 'Choose a backup file')])
  await tickAll('Habit check-ins this week')
  await friendsSee(['focusWeekMinutes', 'habitsWeek', 'identity', 'showUpWeek'])

  // Nobody waits until the page has made a new card.
  await tickAll('What I am becoming')
  await turn('grove-use')
  await friendsSee(['focusWeekMinutes', 'habitsWeek', 'showUpWeek'])
  await turn('grove-use')
  await tickAll('Habit check-ins this week')
  await ada.close()
  await friendsSee(['focusWeekMinutes', 'showUpWeek'])
}, 240_000)
