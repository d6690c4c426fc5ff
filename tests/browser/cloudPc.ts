/*
 * Opens app instances that are connected to the test cloud and works their pages by what a user
 * sees: button names, text boxes and visible text. openPc starts an app and has it closed when the
 * test ends, and signIn strings the other helpers together to get through the account form.
 */
import { onTestFinished } from 'vitest'
import { theCloud } from '../cloud.ts'
import { launchApp, type LaunchOptions, type RunningApp } from './launchApp.ts'

/** A PC of its own, connected to the cloud. */
export async function openPc(options: LaunchOptions = {}): Promise<RunningApp> {
  const { url, key } = await theCloud()
  const env = { PELLMORA_CLOUD_URL: url, PELLMORA_CLOUD_KEY: key, PELLMORA_FAKE_SECRETS: '1' }
  // Variables from the caller win over the cloud defaults, so a test can put in another
  // PELLMORA_CLOUD_URL and still keep the key.
  const app = await launchApp({ ...options, env: { ...env, ...options.env } })
  onTestFinished(() => app.close())
  return app
}

export const press = ({ page }: RunningApp, name: string) =>
  page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
export const fill = ({ page }: RunningApp, name: string, text: string) =>
  page.locator(`::-p-aria([name="${name}"][role="textbox"])`).fill(text)
export const seen = ({ page }: RunningApp, text: string) => page.waitForSelector(`::-p-text(${text})`)
export const openSettings = async (app: RunningApp, row = 'account') => {
  await app.page.evaluate((id) => (location.hash = `#/settings?row=${id}`), row)
  await app.page.waitForSelector(`[data-setting=${row}]`)
}
export async function signIn(app: RunningApp, email: string, password: string) {
  await openSettings(app)
  await press(app, 'Sign in')
  await fill(app, 'Email', email)
  await fill(app, 'Password', password)
  await app.page.keyboard.press('Enter')
  await seen(app, 'You are signed in.')
  await press(app, 'Done')
}
