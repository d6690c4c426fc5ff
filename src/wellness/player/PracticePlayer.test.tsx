// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SessionEndOverlay } from '@/focus/end/SessionEndOverlay.tsx'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { playCue } from '@/sound/cues.ts'
import { TasksProvider } from '@/tasks/tasksStore.tsx'
import { TimerProvider, useTimer } from '@/timer/timerStore.tsx'
import { articleBlocks } from '../articles/article.ts'
import { wellnessArticles } from '../articles/articles.ts'
import { createReadAloud } from '../articles/reader/readAloud.ts'
import { practiceOf } from '../practices/practices.ts'
import { PracticePlayer } from './PracticePlayer.tsx'

// Only `playCue` is replaced, so that calls can be counted; the other exports of the module stay
// real.
vi.mock('@/sound/cues.ts', async (original) => ({ ...(await original<object>()), playCue: vi.fn() }))

const onClose = vi.fn()
const onDone = vi.fn()
const play = (id: string, canSaveGratitude = true) =>
  render(
    <PracticePlayer
      practice={practiceOf(id)!}
      onClose={onClose}
      onDone={onDone}
      canSaveGratitude={canSaveGratitude}
    />,
  )
/**
 * Goes to whatever has the focus, as a real key would, so the result depends on where the player
 * has put it.
 */
const press = (key: string) => fireEvent.keyDown(document.activeElement ?? document.body, { key })
const button = (name: string) => screen.getByRole('button', { name })
/** Second by second, as the page draws between two ticks. */
const pass = (seconds: number) => {
  // Each second needs its own `act`. The countdown works out its next state from the last render,
  // so several ticks within one `act` would all start from the same second.
  for (let second = 0; second < seconds; second += 1) act(() => void vi.advanceTimersByTime(1000))
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  // The page under test has no moving pictures.
  Element.prototype.animate = vi.fn(
    () => ({ cancel: vi.fn(), playState: 'finished' }) as unknown as Animation,
  )
})
// Unmounting comes first, so that the intervals are cleared by the same fake timers that made
// them.
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

// Five steps last 105 seconds in all. After 104 the four changes have sounded and one second is
// left; the next brings the fifth cue, for the end.
it('guides through the eye rest with a cue at each change and at the end', () => {
  play('eyes')
  pass(104)
  expect(screen.getByText('1s · step 5 of 5')).toBeTruthy()
  expect(playCue).toHaveBeenCalledTimes(4)
  pass(1)
  expect(playCue).toHaveBeenCalledTimes(5)
  // However long the last screen stays open, the practice took 105 seconds.
  pass(300)
  fireEvent.click(button('Back to my day'))
  expect(onDone.mock.calls).toEqual([[105]])
})

// Ten hours are added to the clock without any timer firing, so only the 20 and 85 seconds that
// were ticked may count. The eye rest gets its 105 when its run ends, the gratitude practice when
// the form is kept.
it.each(['eyes', 'gratitude'])('does not count the night that the PC slept through: %s', (id) => {
  play(id)
  pass(20)
  // No timer runs meanwhile.
  vi.setSystemTime(Date.now() + 36_000_000)
  pass(85)
  if (id === 'gratitude') {
    fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Rain' } })
    fireEvent.click(button('Keep it'))
  } else fireEvent.click(button('Back to my day'))
  // Looks at the first argument alone, since the gratitude practice passes a second one.
  expect(onDone.mock.calls[0]![0]).toBe(105)
})

// Two seconds in, the first phase of four shows 2, and a minute of pause leaves it there. The
// whole practice is 76 seconds: 2 before the pause, then 73 still silent, and the last one brings
// the only cue. Space no longer pauses on the closing screen, and Escape from there closes without
// reporting the practice as done.
it('breathes in silence, and Space stops the count', () => {
  play('478')
  pass(2)
  press(' ')
  pass(60)
  expect(screen.getByText('2')).toBeTruthy()
  expect(button('Resume')).toBeTruthy()
  press(' ')
  pass(73)
  expect(playCue).not.toHaveBeenCalled()
  pass(1)
  expect(playCue).toHaveBeenCalledTimes(1)
  press(' ')
  press('Escape')
  expect([onClose.mock.calls.length, onDone.mock.calls.length]).toEqual([1, 0])
})

// Space has no count to stop here. No time passes between the clicks, so the measured length is 0
// and the usual 120 seconds are reported instead.
it('lets the user pace the grounding, and a quick one counts with its usual length', () => {
  play('ground')
  press(' ')
  expect(screen.getByText('Name 5 things you can see.')).toBeTruthy()
  for (let step = 1; step < 5; step += 1) fireEvent.click(button('Next'))
  fireEvent.click(button('Done'))
  fireEvent.click(button('Back to my day'))
  expect(onDone.mock.calls).toEqual([[120]])
})

// Spaces alone are not kept even when the form is submitted past its disabled button. Real text
// loses its outer spaces but keeps its special characters as typed.
it.each([
  [true, true],
  [false, false],
])('keeps a good thing only when there is one; an open diary (%s) takes it', (isOpen, saveToDiary) => {
  play('gratitude', isOpen)
  const field = screen.getByRole('textbox')
  fireEvent.change(field, { target: { value: '   ' } })
  fireEvent.submit(field)
  expect(onDone).not.toHaveBeenCalled()
  fireEvent.change(field, { target: { value: ' Rain & <tea> ' } })
  pass(12)
  fireEvent.click(button('Keep it'))
  expect(onDone.mock.calls).toEqual([[12, { line: 'Rain & <tea>', saveToDiary }]])
})

// The end of the break is drawn after the player, so two overlays are open at once. Space must
// still pause the practice and leave the timer completed. The first Escape goes to the end of the
// break and sets the timer back to setup; only the second closes the player.
it('keeps Space and its screen when a break of the timer ends meanwhile', () => {
  const End = () => useTimer().mode === 'completed' && <SessionEndOverlay onFold={() => undefined} />
  localStorage.setItem('focus_session_type', 'shortBreak')
  localStorage.setItem('focus_mode', 'completed')
  play('478')
  render(
    <MemoryRouter>
      <SettingsProvider>
        <TimerProvider>
          <TasksProvider>
            <End />
          </TasksProvider>
        </TimerProvider>
      </SettingsProvider>
    </MemoryRouter>,
  )
  press(' ')
  expect([button('Resume'), localStorage.getItem('focus_mode')]).toEqual([expect.anything(), 'completed'])
  press('Escape')
  expect([onClose.mock.calls.length, localStorage.getItem('focus_mode')]).toEqual([0, 'setup'])
  press('Escape')
  expect(onClose).toHaveBeenCalledTimes(1)
})

it('silences an article that is read aloud, which can be resumed', () => {
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  const onChange = vi.fn()
  const [article] = wellnessArticles
  const blocks = articleBlocks(article!.content)
  createReadAloud({ articleId: article!.id, blocks, wantsClips: () => true, onChange }).start()
  // Forgets calls made while the reading started, so that the one counted below comes from opening
  // the player.
  pause.mockClear()
  play('eyes')
  expect(pause).toHaveBeenCalledTimes(1)
  expect(onChange).toHaveBeenLastCalledWith({ block: 0, paused: true })
})
