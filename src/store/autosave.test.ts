/*
 * Runs the autosave against a map that plays the disk, with writes that take 20 ms and can be made
 * to fail. Time moves only when a test advances it, so each test can stop in the middle of a
 * write, a retry or a removal. The tests look at both the disk and the reported status.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createAutosave } from './autosave.ts'

// The fake timers replace Date as well, from which the autosave reckons its longest wait.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type NoteEdit = { readonly title?: string; readonly body?: () => object }

function setUp() {
  const disk = new Map<string, NoteEdit>()
  const fault = { on: false }
  const onFailed = vi.fn()
  const autosave = createAutosave<NoteEdit>({
    write: async (id, edit) => {
      await new Promise((resolve) => setTimeout(resolve, 20))
      if (fault.on) throw new Error('The disk is full')
      disk.set(id, { ...disk.get(id), ...edit })
    },
    onFailed,
  })
  return { disk, fault, onFailed, autosave, title: (id = 'a') => disk.get(id)?.title }
}

// Each key restarts the 600 ms pause, but the first one sets a limit of 850 ms. The edit made at
// 800 ms is therefore written at 850, with eight letters.
test('typing without a pause reaches the disk within a second', async () => {
  const { autosave, title } = setUp()
  for (let key = 0; key < 10; key += 1) {
    autosave.edit('a', { title: 'x'.repeat(key) })
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(title()?.length).toBeGreaterThan(6)
})

test('what fails is kept under newer typing, told once and tried again', async () => {
  const { autosave, fault, onFailed, disk, title } = setUp()
  fault.on = true
  const body = () => ({ content: 'text' })
  autosave.edit('a', { title: 'old', body })
  autosave.edit('b', { title: 'other note' })
  const saving = autosave.flush()
  await vi.advanceTimersByTimeAsync(50)
  expect(await saving).toBe(false)
  await vi.advanceTimersByTimeAsync(4000)
  // Merged over the failed edit, which is why the body still arrives with the new title. The
  // status stays failed, so the later attempts do not report again.
  autosave.edit('a', { title: 'new' })
  expect([onFailed.mock.calls.length, autosave.state.getState().status]).toEqual([1, 'failed'])
  fault.on = false
  await vi.advanceTimersByTimeAsync(4000)
  expect([disk.get('a'), title('b')]).toEqual([{ title: 'new', body }, 'other note'])
  expect(autosave.state.getState().status).toBe('saved')
})

test('a key pressed while a write runs is written after it', async () => {
  const { autosave, title } = setUp()
  autosave.edit('a', { title: 'one' })
  const saving = autosave.flush()
  await vi.advanceTimersByTimeAsync(10)
  autosave.edit('a', { title: 'two' })
  await vi.advanceTimersByTimeAsync(10)
  await saving
  // The second edit is a new object, so the finished write does not clear it from what waits.
  expect([title(), autosave.state.getState().status]).toEqual(['one', 'saving'])
  await vi.advanceTimersByTimeAsync(1000)
  expect([title(), autosave.state.getState().status]).toEqual(['two', 'saved'])
})

test('words go with their row, and are there as long as it is', async () => {
  const { autosave, fault, disk, title } = setUp()
  fault.on = true
  autosave.edit('a', { title: 'words' })
  const removed = (remove: () => unknown) => {
    const removing = autosave.removing(['a'], async () => {
      await new Promise((resolve) => setTimeout(resolve, 5000))
      // The retry falls due after about three seconds, while the removal still runs, but it queues
      // behind it and the words are still there.
      expect(autosave.pending('a')).toEqual({ title: 'words' })
      remove()
    })
    // Both handlers are attached before time moves on, so that a rejection on the way is not
    // unhandled.
    const outcome = removing.then(
      () => true,
      () => false,
    )
    return vi.advanceTimersByTimeAsync(6000).then(() => outcome)
  }
  const failing = () => {
    throw new Error('The disk is full')
  }
  expect(await removed(failing)).toBe(false)
  expect(autosave.pending('a')).toEqual({ title: 'words' })
  fault.on = false
  await vi.advanceTimersByTimeAsync(4000)
  expect(title()).toBe('words')

  fault.on = true
  autosave.edit('a', { title: 'words' })
  // Writing works again from here on, so words that outlived their row would show up on the
  // cleared disk.
  const isGone = removed(() => {
    fault.on = false
    disk.clear()
  })
  expect(await isGone).toBe(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([disk.size, autosave.state.getState().status]).toEqual([0, 'saved'])
})
