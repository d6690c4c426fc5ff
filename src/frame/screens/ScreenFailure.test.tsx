// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react'
import { createMemoryRouter, Outlet, RouterProvider } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { ScreenFailure } from './ScreenFailure.tsx'

afterEach(() => {
  // Takes the drawn tree out of the document, so that the next test's queries do not find it.
  cleanup()
  vi.restoreAllMocks()
})

function Broken(): never {
  throw new Error('no such row')
}

function open(path: string) {
  // The error thrown on purpose would otherwise fill the test output; `restoreAllMocks` gives the
  // console back after each test.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const layout = (
    <>
      <nav>Everything else</nav>
      <Outlet />
    </>
  )
  // Used at both levels: the child's catches the broken screen inside the layout, the root's
  // catches an unknown address.
  const errorElement = <ScreenFailure />
  const children = [{ path: 'broken', element: <Broken />, errorElement }]
  const router = createMemoryRouter([{ path: '/', element: layout, errorElement, children }], {
    initialEntries: [path],
  })
  return render(<RouterProvider router={router} />).container
}

test('a screen that cannot be drawn leaves the rest of the window in use', async () => {
  open('/broken')
  expect((await screen.findByRole('alert')).textContent).toContain('This page could not be shown')
  expect(screen.getByText('Everything else')).toBeTruthy()
})

test('an address that leads nowhere draws nothing', () => {
  // Here the root's error element replaces the layout as well, so not even the navigation text is
  // left.
  expect(open('/nowhere').textContent).toBe('')
})
