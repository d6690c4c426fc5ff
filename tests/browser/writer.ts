import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { addDays } from 'date-fns'
import type { Row } from '@bridge/appBridge.ts'
import { dayKey } from '../../src/dates/dates.ts'
import { openDesktop } from './desktop.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { lookAway } from './lookAway.ts'
import { obeyMovedClock, sleepUntil } from './movedClock.ts'

/** Somebody who writes in the application, and what their hands can do. */
let app: RunningApp
let folder = ''
let clock = ''
let env: Readonly<Record<string, string>>

const timeOf = (day: number, time: string) => `${dayKey(addDays(new Date(), day))}T${time}`

async function open(): Promise<void> {
  app = await launchApp({ userData: folder, env })
  await obeyMovedClock(app.page)
  await app.page.evaluate((moment) => sessionStorage.setItem('clock', moment), clock)
  await app.page.reload()
  await see('[data-nav="today"]')
}

/** Begins on the evening of day 0. */
export async function begin(lateWrites: number): Promise<void> {
  folder = mkdtempSync(join(tmpdir(), 'pellmora-doors-'))
  env = { PELLMORA_WRITE_DELAY: String(lateWrites) }
  clock = timeOf(0, '20:00')
  await open()
}

export async function end(): Promise<void> {
  await app?.close()
  removeFolder(folder)
}

/** Closes the window and starts the application again. */
export async function startAgain(): Promise<void> {
  const desktop = await openDesktop(app.display)
  await desktop.pressClose('Pellmora')
  await app.ended
  desktop.close()
  await open()
}

export const lookAtAnotherWindow = () => lookAway(app)

/** The PC sleeps, and its user comes back to the open window at this moment. */
export async function comeBackAt(day: number, time: string): Promise<void> {
  clock = timeOf(day, time)
  await sleepUntil(app.page, clock)
}

export const query = (sql: string): Promise<Row[]> =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)
export const go = (route: string) => app.page.evaluate((to) => void (location.hash = to), `#/${route}`)
export const see = (selector: string) => app.page.waitForSelector(selector)
export const seesNow = async (selector: string) => (await app.page.$(selector)) !== null
export const isGone = (selector: string) => app.page.waitForSelector(selector, { hidden: true })
export const press = (selector: string) => app.page.locator(selector).click()
export const button = (name: string) => press(`::-p-aria([name="${name}"][role="button"])`)
export const type = (text: string) => app.page.keyboard.type(text)

/** Keys and combinations like "Control+A", one after the other. */
export async function keys(...combinations: readonly string[]): Promise<void> {
  const { keyboard } = app.page
  for (const [key, ...held] of combinations.map((names) => names.split('+').toReversed())) {
    for (const name of held) await keyboard.down(name as 'Control')
    await keyboard.press(key as 'Enter')
    for (const name of held) await keyboard.up(name as 'Control')
  }
}

/** Puts the caret behind what stands in a field. */
export async function turnTo(field: string): Promise<void> {
  await press(field)
  await see(`${field}:focus`)
  await keys('Control+End')
}
