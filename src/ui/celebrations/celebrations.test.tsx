// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { playCue } from '@/sound/cues.ts'
import { CelebrationProvider, setArrivalOpen, useCelebration } from './celebrations.tsx'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
afterEach(cleanup)

it('sounds at once, but shows only the latest card, when nothing else is up', () => {
  let trigger!: ReturnType<typeof useCelebration>['triggerCelebration']
  function Caller() {
    trigger = useCelebration().triggerCelebration
    return null
  }
  const page = (hold: boolean) => (
    <CelebrationProvider hold={hold}>
      <Caller />
    </CelebrationProvider>
  )
  const { rerender } = render(page(true))
  act(() => {
    setArrivalOpen(true)
    trigger('toString')
    trigger('habit_milestone', 'Walk: a week')
    trigger('goal_achieved', 'Run 10 km')
  })
  expect(playCue).toHaveBeenCalledTimes(2)
  rerender(page(false))
  expect(screen.queryByRole('dialog')).toBeNull()
  act(() => setArrivalOpen(false))
  expect(screen.getByRole('dialog').textContent).toContain('You finished "Run 10 km".')
  act(() => screen.getByText('Keep going').click())
  expect(screen.queryByRole('dialog')).toBeNull()
})
