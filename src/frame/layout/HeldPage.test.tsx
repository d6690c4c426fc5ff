// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { createMemoryRouter, Outlet, RouterProvider, useLocation, useNavigate } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { SavingDialog } from '@/ui/dialogs/SavingDialog.tsx'
import { pageOf } from '@/ui/page/pageOf.ts'
import { HeldPage } from './HeldPage.tsx'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
afterEach(cleanup)

type FormProps = { readonly name: string; readonly onSave?: () => unknown }

function Form({ name, onSave = () => undefined }: FormProps) {
  const [isOpen, setOpen] = useState(true)
  const [text, setText] = useState('')
  return (
    <SavingDialog
      isOpen={isOpen}
      onClose={() => setOpen(false)}
      holds={text}
      saveLabel="Save"
      onSave={onSave}
    >
      <input aria-label={name} value={text} onChange={({ target }) => setText(target.value)} />
    </SavingDialog>
  )
}

function Page() {
  const navigate = useNavigate()
  const [isSplit, setSplit] = useState(false)
  return (
    <div key={pageOf(useLocation())}>
      <Form name="Goal" onSave={() => navigate('/goals/new')} />
      <button onClick={() => setSplit(true)}>Split</button>
      {isSplit && <Form name="Step" />}
    </div>
  )
}

async function open(element = <Page />) {
  const layout = (
    <HeldPage>
      <Outlet />
    </HeldPage>
  )
  const router = createMemoryRouter([{ element: layout, children: [{ path: '*', element }] }], {
    initialEntries: ['/', '/goals'],
  })
  const seen: string[] = []
  router.subscribe(({ location: { pathname, search } }) => {
    if (seen.at(-1) !== pathname + search) seen.push(pathname + search)
  })
  render(
    <ConfirmProvider>
      <RouterProvider router={router} useTransitions={false} />
    </ConfirmProvider>,
  )
  await act(async () => {})
  return { router, seen }
}

const write = (name = 'Goal') =>
  fireEvent.change(screen.getByLabelText(name), { target: { value: 'Hike the coast path' } })
const press = (name: string) => act(async () => void fireEvent.click(screen.getByRole('button', { name })))
const isAsked = () => screen.queryByText('Close without saving?') !== null

test.each<[string, string, (router: ReturnType<typeof createMemoryRouter>) => unknown]>([
  ['another page', '/tasks', (router) => router.navigate('/tasks')],
  ['the page before', '/', (router) => router.navigate(-1)],
  ['the end of what the page shows', '/habits', (router) => router.navigate('/habits', { replace: true })],
  ['something else in the same page', '/goals?new=1', (router) => router.navigate('/goals?new=1')],
])('%s asks a filled form first, and then comes once', async (_name, target, go) => {
  const { router, seen } = await open()
  write()
  await act(async () => void go(router))
  await press('Keep editing')
  expect(screen.getByLabelText<HTMLInputElement>('Goal').value).toBe('Hike the coast path')
  expect(router.state.location.pathname).toBe('/goals')

  await act(async () => void go(router))
  await press('Discard')
  await vi.waitFor(() => expect(router.state.location).toMatchObject({ pathname: target.split('?')[0] }))
  expect(isAsked()).toBe(false)
  expect(seen.filter((address) => address !== '/goals')).toEqual([target])
})

test.each<[string, (router: ReturnType<typeof createMemoryRouter>) => unknown]>([
  ['that the page has followed', (router) => router.navigate('/goals', { replace: true })],
  [
    'under which the page goes on',
    (router) => router.navigate('/goals/2', { replace: true, state: { openedAs: '/goals' } }),
  ],
])('an address %s takes no form away and asks nothing', async (_name, go) => {
  const { router } = await open()
  write()
  await act(async () => void go(router))
  expect(isAsked()).toBe(false)
  expect(screen.getByLabelText<HTMLInputElement>('Goal').value).toBe('Hike the coast path')
})

test('a form that leads on once it has saved is not asked', async () => {
  const { router } = await open()
  write()
  await press('Save')
  expect(isAsked()).toBe(false)
  expect(router.state.location.pathname).toBe('/goals/new')
})

test('of two ways that are tried the last one is gone, and of two forms each is asked', async () => {
  const { router, seen } = await open()
  write()
  await press('Split')
  write('Step')
  await act(async () => void router.navigate('/tasks'))
  await act(async () => void router.navigate('/notes'))
  await press('Discard')
  expect(screen.queryByLabelText('Step')).toBeNull()
  expect(router.state.location.pathname).toBe('/goals')
  await vi.waitFor(() => expect(isAsked()).toBe(true))
  await press('Discard')
  expect(seen.filter((address) => address !== '/goals')).toEqual(['/notes'])
})
