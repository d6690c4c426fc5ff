// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { openPageDatabase, type PageDatabase } from '../../../tests/pageDatabase.ts'
import { ExtensionsPage } from './ExtensionsPage.tsx'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))

let database: PageDatabase
beforeEach(async () => {
  database = await openPageDatabase()
})
afterEach(cleanup)

const store = (key: string, value: unknown) =>
  database.query('INSERT OR REPLACE INTO app_meta (key, value) VALUES (?, ?)', [key, JSON.stringify(value)])
async function stored(key: string): Promise<unknown> {
  const [row] = await database.query<{ value: string }>('SELECT value FROM app_meta WHERE key = ?', [key])
  return row && JSON.parse(row.value)
}
const open = () =>
  render(
    <ToastProvider>
      <ExtensionsPage />
    </ToastProvider>,
  )
const switches = () => screen.getAllByRole('switch')
const isOn = (index: number) => switches()[index]!.getAttribute('aria-checked') === 'true'

it('keeps marks of the user and forgets the ones taken back', async () => {
  await store('ext_interest', { gym: true, vanished: true })
  // No list: nothing that could be shown.
  await store('ext_suggestions', {})
  open()
  await waitFor(() => expect(isOn(0)).toBe(true))
  screen.getByText(/You'd use 1 of 8/)
  fireEvent.click(switches()[1]!)
  fireEvent.click(switches()[0]!)
  await waitFor(async () => expect(await stored('ext_interest')).toEqual({ vanished: true, health: true }))
})

it('adds to marks that could not be read at first, and says so when that fails again', async () => {
  await store('ext_interest', { gym: true })
  const mend = database.failWhen((sql) => sql.startsWith('SELECT'))
  open()
  // The switches wait for the first read to end.
  await act(async () => {
    await new Promise((resolve) => setTimeout(resolve, 20))
  })
  fireEvent.click(switches()[1]!)
  await screen.findByText('Could not save that choice.')
  mend()
  expect(await stored('ext_interest')).toEqual({ gym: true })
  fireEvent.click(switches()[2]!)
  await waitFor(async () => expect(await stored('ext_interest')).toMatchObject({ gym: true, meals: true }))
  expect(isOn(0)).toBe(true)
})

it('puts a removed idea back in its place and keeps the twenty newest', async () => {
  const ideas = Array.from({ length: 20 }, (_, index) => ({
    text: `Idea ${index}`,
    at: `2026-01-${String(28 - index).padStart(2, '0')}T10:00:00.000Z`,
  }))
  await store('ext_suggestions', ideas)
  open()
  fireEvent.click(await screen.findByRole('button', { name: 'Remove idea: Idea 3' }))
  fireEvent.click(await screen.findByRole('button', { name: 'Undo' }))
  await waitFor(async () => expect(await stored('ext_suggestions')).toEqual(ideas))

  const field = screen.getByRole('textbox')
  fireEvent.change(field, { target: { value: '   ' } })
  fireEvent.submit(field)
  fireEvent.change(field, { target: { value: ' A plant log ' } })
  fireEvent.submit(field)
  await waitFor(async () =>
    expect(((await stored('ext_suggestions')) as typeof ideas).map(({ text }) => text)).toEqual([
      'A plant log',
      ...ideas.slice(0, 19).map(({ text }) => text),
    ]),
  )
})
