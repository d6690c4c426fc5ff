// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { MoodBar } from './MoodBar.tsx'

afterEach(cleanup)

function Bar() {
  const [entry, setEntry] = useState({
    mood_score: null as number | null,
    emotions: [] as readonly string[],
    tags: [] as readonly string[],
  })
  return (
    <>
      <MoodBar
        mood={entry.mood_score}
        emotions={entry.emotions}
        tags={entry.tags}
        customTags={['garden']}
        onChange={(change) => setEntry({ ...entry, ...change })}
      />
      <output>{JSON.stringify(entry)}</output>
    </>
  )
}
const press = (name: string) => fireEvent.click(screen.getByText(name))
const entry = () => JSON.parse(screen.getByRole('status').textContent) as object
const chips = () => screen.getAllByRole('button').map((chip) => chip.textContent)

test('feelings follow the mood, and chosen ones stay in sight', () => {
  render(<Bar />)
  press('Low')
  expect(chips()[0]).toBe('anxious')
  press('More feelings')
  press('playful')
  press('Fewer')
  expect(chips()).toContain('playful')
  press('Good')
  expect(chips()[0]).toBe('grateful')
  press('Good')
  expect(entry()).toEqual({ mood_score: null, emotions: ['playful'], tags: [] })
})

test('arrow keys go on from mood to mood while the bar opens', () => {
  render(<Bar />)
  screen.getByRole('radio', { name: /Awful/ }).focus()
  for (let step = 0; step < 3; step += 1) fireEvent.keyDown(document.activeElement!, { key: 'ArrowRight' })
  expect(entry()).toMatchObject({ mood_score: 4 })
})

test('an own tag is trimmed, small and there once', () => {
  let windowGoes = () => {}
  window.AppBridge = {
    onAppHidden: (listener: () => void) => {
      windowGoes = listener
      return () => {}
    },
  } as unknown as AppBridge
  render(<Bar />)
  press('More tags')
  const field = screen.getByLabelText('Add your own tag')
  for (const typed of [' Choir ', 'choir', '  ']) {
    fireEvent.change(field, { target: { value: typed } })
    fireEvent.submit(field)
  }
  press('#garden')
  // Typed, and left there.
  fireEvent.change(field, { target: { value: 'rain' } })
  fireEvent.blur(field)
  // Half typed when another window comes and this one goes, typed on, and taken away by a key.
  fireEvent.change(field, { target: { value: 'sn' } })
  vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
  fireEvent.blur(field)
  act(windowGoes)
  expect(entry()).toMatchObject({ tags: ['choir', 'garden', 'rain', 'sn'] })
  fireEvent.change(field, { target: { value: 'snow' } })
  fireEvent.click(screen.getByLabelText('Show less'))
  expect(entry()).toMatchObject({ tags: ['choir', 'garden', 'rain', 'snow'] })
})
