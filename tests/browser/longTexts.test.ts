/*
 * Fills six tables with very long texts and then measures, on six routes of a small screen,
 * whether a control ends beyond the right edge of the window. The rows are written through the
 * page's bridge before the first route is opened. Findings are gathered by route and judged
 * together at the end, so one run names the controls of each failing screen.
 */
import { expect, test } from 'vitest'
import { launchApp } from './launchApp.ts'

/**
 * The first text offers no space at which a line could break; the second, 26 characters twelve
 * times over, is 312 long and can wrap.
 */
const texts = [
  'Donaudampfschifffahrtselektrizitätengesellschaft'.repeat(5),
  'as long as a title can be '.repeat(12),
]

/** The names of controls that lie beyond the right edge, where nobody can press them. */
const controlsOutOfReach = () =>
  [...document.querySelectorAll('button, input, textarea, select, a')]
    .filter((control) => control.getBoundingClientRect().right > window.innerWidth + 1)
    .map((control) => control.ariaLabel ?? control.textContent.slice(0, 40))

test('however long the texts are, everything on the screens can be reached', async () => {
  const app = await launchApp({ screen: '1000x700' })
  try {
    await app.page.evaluate(async (titles) => {
      const today = new Date()
      // `setHours` changes `today` itself, but it sets all four parts of the time each time, so
      // the calls do not disturb one another.
      const at = (hour: number) => new Date(today.setHours(hour, 0, 0, 0)).toISOString()
      // Columns, placeholders and values come from the same object in the same order, so they
      // always match in number and position.
      const insert = (table: string, row: Record<string, string>) =>
        window.AppBridge!.dbQuery(
          `INSERT INTO ${table} (${Object.keys(row).join()}) VALUES (${Object.keys(row).fill('?').join()})`,
          Object.values(row),
        )
      for (const [index, title] of titles.entries()) {
        // The same id serves in each table: goal 0 owns phase 0 and step 0, and `/habits/0` and
        // `/goals/0` open the rows with the unbreakable word.
        const id = String(index)
        const row = { id, title, created_at: at(0) }
        await insert('tasks', {
          ...row,
          description: title,
          category: title,
          due_at: at(12),
          focus_date: at(0),
        })
        await insert('events', { ...row, place: title, start_at: at(9 + index) })
        await insert('habits', { ...row, identity: title, tiny_version: title, cue: title, status: 'active' })
        await insert('goals', { ...row, why: title, status: 'active' })
        await insert('goal_phases', { ...row, goal_id: id, status: 'pending' })
        await insert('goal_steps', { ...row, goal_id: id, phase_id: id })
      }
    }, texts)
    const found: Record<string, readonly string[]> = {}
    for (const [route, sign] of [
      ['/tasks', 'Your progress'],
      ['/calendar', 'all day'],
      ['/habits', 'New habit'],
      ['/habits/0', 'Habit strength'],
      ['/goals', 'New goal'],
      ['/goals/0', 'Finish milestone'],
    ] as const) {
      await app.page.evaluate((hash) => {
        location.hash = hash
      }, `#${route}`)
      // The sign shows that the screen is drawn, 'Donau' that its rows are in. Measured earlier, a
      // still empty screen would pass.
      await app.page.waitForFunction(
        (...signs) => signs.every((text) => document.querySelector('main')?.innerText.includes(text)),
        {},
        sign,
        'Donau',
      )
      // The function is sent to the page as source, so it may use nothing but what the page has.
      // It allows one pixel for rounding.
      found[route] = await app.page.evaluate(controlsOutOfReach)
    }
    expect(Object.entries(found).filter(([, controls]) => controls.length > 0)).toEqual([])
  } finally {
    await app.close()
  }
})
