// @vitest-environment happy-dom
import { act, cleanup, configure, fireEvent, render, screen, waitFor } from '@testing-library/react'
import type { Editor } from '@tiptap/core'
import { EditorView } from '@tiptap/pm/view'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, expect, test, vi } from 'vitest'
import { ProfileProvider } from '@/settings/profile.tsx'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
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
  const app = (page: ReactNode) => (
    <MemoryRouter>
      <ProfileProvider>
        <ConfirmProvider>{page}</ConfirmProvider>
      </ProfileProvider>
    </MemoryRouter>
  )
  const { rerender } = render(app(<DiaryPage />))
  return { ...database, leave: () => rerender(app(null)), enter: () => rerender(app(<DiaryPage />)) }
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

test('a day of the month before keeps its place in the calendar when it is opened', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 11) })
  await openPage()
  const day = await screen.findByRole('button', { name: /^Friday, 27 February 2026/ })
  fireEvent.click(day)
  await waitFor(() => expect(day.getAttribute('aria-pressed')).toBe('true'))
  screen.getByRole('heading', { name: 'March 2026' })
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

const press = async (name: string, role = 'button') => {
  const button = await screen.findByRole(role, { name })
  await act(async () => void fireEvent.click(button))
}

/** Puts words where the caret of the open entry waits. */
async function writeOn(words: string): Promise<void> {
  const box = await screen.findByLabelText<HTMLTextAreaElement & { editor?: Editor }>(/^(Text|A few words)$/)
  const { editor, value, selectionStart: caret } = box
  if (editor) act(() => void editor.commands.insertContent(words))
  else fireEvent.change(box, { target: { value: value.slice(0, caret) + words + value.slice(caret) } })
}

type Door = (page: Awaited<ReturnType<typeof openPage>>) => Promise<unknown>
const insightsAndBack = async () => {
  await press('Insights', 'radio')
  await press('Entry', 'radio')
}
const fullDisk = ({ failWhen }: Pick<PageDatabase, 'failWhen'>) =>
  failWhen((sql) => /diary_entries/.test(sql) && !sql.startsWith('SELECT'))

const doors: Readonly<Record<string, Door>> = {
  'a look at the insights': async () => {
    await act(() => diaryStore.flushSave())
    await insightsAndBack()
  },
  'a look at the insights while the disk is full': async (page) => {
    const works = fullDisk(page)
    await act(() => diaryStore.flushSave())
    await insightsAndBack()
    works()
  },
  'another page before the last words are saved': async (page) => {
    page.leave()
    page.enter()
  },
  'a deletion that failed': async (page) => {
    const works = fullDisk(page)
    await press('Delete entry')
    await act(async () => void fireEvent.click(screen.getAllByText('Delete entry').at(-1)!))
    await screen.findByLabelText('Title')
    works()
  },
}

test.each(
  Object.entries(doors).flatMap(([name, door]) =>
    (['free', 'checkin'] as const).map((type) => [name, type, door] as const),
  ),
)('after %s the words of a %s entry go on where they ended', async (_name, type, door) => {
  const page = await openPage()
  await screen.findByText('How was today?')
  await act(() => diaryStore.startEntry(type))
  await writeOn(type === 'free' ? '<p>One.</p><p>Two.</p>' : 'One. Two.')
  await door(page)
  await writeOn(' Three.')
  await act(() => diaryStore.flushSave())
  const content = type === 'free' ? '<p>One.</p><p>Two. Three.</p>' : '<p>One. Two. Three.</p>'
  expect(await page.query('SELECT content FROM diary_entries')).toEqual([{ content }])
})

test('a question that the diary has asked goes when it locks', async () => {
  await openPage()
  await screen.findByText('How was today?')
  await act(() => diaryStore.startEntry('free'))
  await act(() => diaryStore.protectDiary('2468'))
  await press('Delete entry')
  await screen.findByText(/^Delete the entry from/)
  await act(() => diaryStore.lockDiary())
  await screen.findByText('Your diary is locked')
  expect(screen.queryByRole('dialog')).toBeNull()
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
