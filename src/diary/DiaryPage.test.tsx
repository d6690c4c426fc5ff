// @vitest-environment happy-dom
import { act, cleanup, configure, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { EditorView } from '@tiptap/pm/view'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { ProfileProvider } from '@/settings/profile.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { DiaryPage } from './DiaryPage.tsx'
import { promptOfDay } from './diaryWords.ts'
import { diaryStore } from './store/diaryStore.ts'

// A busy machine takes seconds to fetch the editor.
configure({ asyncUtilTimeout: 20_000 })

afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

async function openPage() {
  const database = await openPageDatabase()
  for (const name of ['requestIdleCallback', 'cancelIdleCallback']) vi.stubGlobal(name, () => 0)
  render(
    <MemoryRouter>
      <ProfileProvider>
        <ConfirmProvider>
          <DiaryPage />
        </ConfirmProvider>
      </ProfileProvider>
    </MemoryRouter>,
  )
  return database
}

test('a diary that stays open overnight asks the new day’s question, and lets that day be written about', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11, 23, 50) })
  await openPage()
  await screen.findByText(`“${promptOfDay('2026-03-11')}”`)
  const twelfth = screen.getByText('12').closest('button')!
  expect(twelfth.disabled).toBe(true)

  vi.setSystemTime(new Date(2026, 2, 12, 7, 0))
  fireEvent.focus(window)
  screen.getByText(`“${promptOfDay('2026-03-12')}”`)
  expect(twelfth.disabled).toBe(false)
})

test('who types in the title before the text is there keeps the caret', async () => {
  await openPage()
  await screen.findByText('How was today?')
  await act(() => diaryStore.startEntry('free'))
  const title = screen.getByLabelText('Title')
  title.focus()
  await screen.findByLabelText('Text')
  await act(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))))
  expect(document.activeElement).toBe(title)
})

/** There is nothing to see in this test, and no place on the screen. */
function standInForDrawing() {
  const context = new Proxy({}, { get: () => () => undefined, set: () => true })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:image/png;base64,AA')
  vi.spyOn(EditorView.prototype, 'coordsAtPos').mockReturnValue({ left: 0, right: 0, top: 0, bottom: 0 })
  HTMLElement.prototype.setPointerCapture = () => undefined
}

test('a drawing under way is in the entry after the diary has locked, and is given up only when asked', async () => {
  standInForDrawing()
  const { query } = await openPage()
  await screen.findByText('How was today?')
  await act(() => diaryStore.startEntry('free'))
  await act(() => diaryStore.protectDiary('2468'))
  const press = async (name: string) => {
    const button = await screen.findByRole('button', { name })
    await act(async () => void fireEvent.click(button))
  }
  const draw = async () => {
    const canvas = await screen.findByLabelText('Drawing canvas')
    const pen = { pointerId: 1, button: 0, pointerType: 'pen', clientX: 10, clientY: 10 }
    fireEvent.pointerDown(canvas, pen)
    fireEvent.pointerUp(canvas, pen)
  }
  const strokes = () =>
    diaryStore.state.getState().entries.map(({ content }) => content.split('&quot;tool').length - 1)

  await press('Sketch: draw with the cursor or a pen')
  await draw()
  vi.spyOn(document, 'hidden', 'get').mockReturnValueOnce(true)
  fireEvent(document, new Event('visibilitychange'))
  await screen.findByText('Your diary is locked')
  expect(screen.queryByLabelText('Drawing canvas')).toBeNull()
  expect(await query('SELECT content, encrypted FROM diary_entries')).toEqual([
    { content: null, encrypted: 1 },
  ])
  await act(() => diaryStore.unlock('2468'))
  expect(strokes()).toEqual([1])

  await act(() => diaryStore.openEntry(diaryStore.state.getState().entries[0]!.id))
  await press('Edit sketch')
  await draw()
  await act(() => diaryStore.flushSave())
  expect(strokes()).toEqual([2])
  fireEvent.keyDown(screen.getByLabelText('Drawing canvas'), { key: 'Escape' })
  await press('Keep editing')
  screen.getByLabelText('Drawing canvas')
  fireEvent.keyDown(screen.getByLabelText('Drawing canvas'), { key: 'Escape' })
  await press('Discard')
  await waitFor(() => expect(screen.queryByLabelText('Drawing canvas')).toBeNull())
  await act(() => diaryStore.flushSave())
  expect(strokes()).toEqual([1])
})
