import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { obeyMovedClock } from './movedClock.ts'

let app: RunningApp

const query = (sql: string): Promise<Row[]> =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)
/** Writes end a moment after the screen has answered. */
const expectRows = (sql: string) => expect.poll(() => query(sql))
const sees = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const open = (page: string) => app.page.locator(`[data-nav="${page}"]`).click()
const type = (text: string) => app.page.keyboard.type(text)
const enter = () => app.page.keyboard.press('Enter')
/** Puts the caret at the end of a field and answers what stands there. */
async function turnTo(field: string): Promise<string> {
  const input = await app.page.waitForSelector(`::-p-aria([name="${field}"][role="textbox"])`)
  await input!.click()
  await app.page.keyboard.press('End')
  return input!.evaluate((element) => (element as HTMLInputElement).value)
}

/** The window is opened anew at this moment. */
async function comeBackAt(time: string): Promise<void> {
  await app.page.evaluate((moment) => sessionStorage.setItem('clock', moment), time)
  await app.page.reload()
  await app.page.waitForSelector('[data-nav="tasks"]')
}

beforeAll(async () => {
  app = await launchApp({ newcomer: true })
  await obeyMovedClock(app.page)
})
afterAll(() => app?.close())

test('from a first evening to the morning after next every word and every minute is there', async () => {
  // Sunday evening: a look around, and a few plain sentences.
  await comeBackAt('2027-01-03T19:40')
  await sees('What should we call you?')
  await type('Mara')
  await press('Explore on my own')
  await sees('Good evening, Mara')
  await turnTo('New task')
  await type("Reply to Monday's email")
  await enter()
  await sees('Task added.')
  await sees('Pick up to 3 things for today')
  await type('Ask Lena whether the tent')
  await open('goals')
  await press('New goal')
  await type('Hike the coast path')
  // Slips of the hand, and on with the same word.
  await app.page.mouse.click(640, 300, { button: 'back' })
  await app.page.mouse.click(20, 700)
  await sees('Close without saving?')
  await enter()
  await type(' in June')
  await enter()
  await sees('Why does this matter to you?')
  await press('Next')
  await turnTo('Milestone')
  await type('Book the trip')
  await press('Create goal')
  await turnTo('New step')
  await type('Look up trains')
  await enter()
  await sees('0/1 done')
  await type('Book a ro')
  await open('today')
  expect(await turnTo('New task')).toBe('Ask Lena whether the tent')
  await type(' is dry')
  await enter()
  await open('goals')
  await app.page.locator('main ::-p-text(Hike the coast path in June)').click()
  expect(await turnTo('New step')).toBe('Book a ro')

  await open('wellness')
  await press('Evening routine now')
  await turnTo('Top 1 for tomorrow')
  await type('Call the landlord')
  await press('Breathe')
  await sees('Breathe in through your nose')
  await app.page.keyboard.press('Escape')
  await press('Save for tomorrow')
  await sees('1 thing saved for tomorrow')
  await press('Finish for tonight')
  await sees('Day closed.')

  // Monday: the session ends in the middle of a sentence.
  await comeBackAt('2027-01-04T08:00')
  await sees('You picked this last night: Call the landlord')
  await enter()
  await sees("I'm ready to focus")
  await enter()
  await sees('Focusing')
  // The session has as many seconds left as it took to start, and ten.
  await comeBackAt('2027-01-04T08:24:50')
  await open('notes')
  await press('New note')
  await type('Move')
  await app.page.waitForSelector('::-p-aria([name="Text"][role="textbox"])')
  await enter()
  await type('Jo knows a man with a van, ')
  await sees('25 minutes of focus')
  await type('yes / no by Friday')
  // The card has made room for the words. Under the pointer it opens.
  await app.page.locator('::-p-text(25 minutes of focus)').hover()
  await press("Yes, it's done")
  await press('Done for now')
  await expectRows('SELECT title, content FROM notes').toEqual([
    { title: 'Move', content: '<p>Jo knows a man with a van, yes / no by Friday</p>' },
  ])
  await open('today')
  await press('Do it today')
  await press('Mark "Look up trains" done')
  await expectRows('SELECT title, done FROM goal_steps').toEqual([{ title: 'Look up trains', done: 1 }])

  // After midnight that Monday is closed, with what was done on it.
  await comeBackAt('2027-01-05T00:30')
  await press('Close your day')
  const lookBack = await sees('Look what you did today')
  const figures = await lookBack!.evaluate((title) => title.closest('[role="dialog"]')!.textContent)
  expect(figures).toContain('2 tasks done25m focused0 habits kept')
  await press('Next')
  await press('Close the day')
  await sees('You can switch off now.')

  await comeBackAt('2027-01-05T08:00')
  await sees('Take one slow breath.')
  await app.page.keyboard.press('Space')
  await sees('What matters today?')
  await app.page.locator("[role=dialog] ::-p-text(Reply to Monday's email)").click()
  await enter()
  await expectRows('SELECT title, focus_date FROM tasks ORDER BY title').toEqual([
    { title: 'Ask Lena whether the tent is dry', focus_date: null },
    { title: "Reply to Monday's email", focus_date: '2027-01-05' },
  ])
  // The trains were full: the step is open again, and its task of yesterday gone.
  await open('goals')
  await app.page.locator('main ::-p-text(Hike the coast path in June)').click()
  await press('Mark "Look up trains" not done')
  await app.page.locator('[title^="Send to Tasks"]').click()
  await sees('In Tasks · To do')
})
