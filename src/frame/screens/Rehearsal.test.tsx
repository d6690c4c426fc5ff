// @vitest-environment happy-dom
import { cleanup, render, waitFor } from '@testing-library/react'
import { useEffect } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { Rehearsal } from './Rehearsal.tsx'

test('every screen is drawn once, none is seen or acts, and one that fails stops nothing', async () => {
  const drawn: string[] = []
  const acted = vi.fn()
  function Screen({ name }: { readonly name: string }) {
    // Noted before the throw below, so the broken screen counts as drawn too.
    drawn.push(name)
    // Without a dependency list it would run after each commit, so even one call would show that a
    // hidden screen acts.
    useEffect(acted)
    if (name === 'broken') throw new Error('Cannot be drawn')
    return <input type="radio" name="shared" defaultChecked />
  }
  // Timers stand in for idle moments, which is why cancelling is `clearTimeout`.
  vi.stubGlobal('requestIdleCallback', (work: () => void) => setTimeout(work))
  vi.stubGlobal('cancelIdleCallback', clearTimeout)
  onTestFinished(() => {
    cleanup()
    vi.unstubAllGlobals()
  })

  const { container } = render(
    <>
      <main>
        <input type="radio" name="shared" defaultChecked />
      </main>
      <Rehearsal
        screens={['first', 'broken', 'last'].map((name) => (
          <Screen key={name} name={name} />
        ))}
      />
    </>,
  )
  await waitFor(() => expect(drawn).toContain('last'))

  // Compared as sets, since React may call a component more than once for one drawing.
  expect(new Set(drawn)).toEqual(new Set(['first', 'broken', 'last']))
  expect(acted).not.toHaveBeenCalled()
  expect(container.querySelectorAll('input')).toHaveLength(1)
  // Radio buttons of one name share a group, so a checked copy in the same group would have
  // switched this one off.
  expect(container.querySelector('input')!.checked).toBe(true)
})
