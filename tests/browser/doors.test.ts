import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import {
  begin,
  button,
  comeBackAt,
  end,
  isGone,
  keys,
  lookAtAnotherWindow,
  press,
  query,
  see,
  startAgain,
  type,
} from './writer.ts'
import { places, type Place } from './writingPlaces.ts'

/** What takes somebody away from where they write. */
type Way = {
  /** Prepares it before anything is typed. */
  readonly before?: () => Promise<unknown>
  /** Leads away, and back to the page of the place. */
  readonly go: (place: Place, words: string) => Promise<unknown>
  /** The caret stays, and the next word is typed at once. */
  readonly keepsCaret?: true
}

const digits: Readonly<Record<string, number>> = {
  today: 1,
  tasks: 2,
  focus: 3,
  calendar: 4,
  goals: 5,
  notes: 7,
  diary: 8,
  wellness: 9,
}

const keepEditing = async () => {
  await see('::-p-text(Close without saving?)')
  await button('Keep editing')
}
const bySidebar = async ({ page }: Place) => {
  await press('[data-nav="focus"]')
  await see('main h1::-p-text(Focus)')
  await press(`[data-nav="${page}"]`)
}
const writtenTables = ['notes', 'diary_entries']

const ways = {
  insights: {
    go: async () => {
      await press('main ::-p-text(Insights)')
      await press('main ::-p-text(Entry)')
    },
  },
  'another note': {
    go: async (_, words) => {
      await press('main button ::-p-text(Other)')
      await see('.ProseMirror ::-p-text(Something else)')
      await press(`main button ::-p-text(${words})`)
    },
  },
  sidebar: { go: bySidebar },
  digits: { go: ({ page }) => keys(`Control+${digits.focus}`, `Control+${digits[page]}`) },
  'own digit': { go: ({ page }) => keys(`Control+${digits[page]}`), keepsCaret: true },
  palette: {
    go: async () => {
      await keys('Control+K')
      await see('[role="dialog"] input:focus')
      await keys('Escape')
      await isGone('[role="dialog"]')
    },
    keepsCaret: true,
  },
  'another window': { go: lookAtAnotherWindow, keepsCaret: true },
  badge: {
    go: async () => {
      await query(
        `INSERT INTO task_completions (id, task_id, title, completed_at)
         VALUES ('done', 'task', 'Call', '2025-03-11T12:00:00.000Z')`,
      )
      await button('See it')
      await keepEditing()
    },
  },
  Escape: {
    go: async () => {
      await keys('Escape')
      await keepEditing()
    },
    keepsCaret: true,
  },
  'full disk': {
    before: async () => {
      for (const table of writtenTables)
        await query(
          `CREATE TRIGGER full_${table} BEFORE UPDATE ON ${table} BEGIN SELECT RAISE(ABORT, 'full'); END`,
        )
    },
    go: async (place) => {
      await bySidebar(place)
      for (const table of writtenTables) await query(`DROP TRIGGER full_${table}`)
    },
  },
  'four in the morning': { go: () => comeBackAt(2, '04:10') },
  'a new morning': { go: () => comeBackAt(2, '08:00'), keepsCaret: true },
  'a new start': {
    go: async ({ page }) => {
      await startAgain()
      await press(`[data-nav="${page}"]`)
    },
  },
} as const satisfies Readonly<Record<string, Way>>

/** The days go by from top to bottom. */
const pairs: readonly (readonly [place: keyof typeof places, way: keyof typeof ways])[] = [
  ['entry', 'insights'],
  ['check-in', 'insights'],
  ['entry', 'digits'],
  ['check-in', 'sidebar'],
  ['entry', 'full disk'],
  ['note', 'sidebar'],
  ['note', 'own digit'],
  ['note', 'another note'],
  ['note', 'full disk'],
  ['title of a note', 'digits'],
  ['label', 'another window'],
  ['label', 'a new start'],
  ['event', 'Escape'],
  ['event', 'badge'],
  ['task', 'Escape'],
  ['reason of a goal', 'digits'],
  ['step', 'digits'],
  ['next step', 'sidebar'],
  ['line of Today', 'sidebar'],
  ['line of Tasks', 'palette'],
  ['line of the calendar', 'sidebar'],
  ['line of Notes', 'digits'],
  ['plan for tomorrow', 'a new start'],
  ['good of the day', 'Escape'],
  ['plan for tomorrow', 'four in the morning'],
  ['note', 'a new morning'],
]

describe.each([0, 150])('with writes that are %i ms late', (late) => {
  beforeAll(async () => {
    await begin(late)
    await query(`INSERT INTO goals (id, title, why, created_at) VALUES ('g', 'Garden', 'Tea', '2026-01-01')`)
    await query(`INSERT INTO goal_phases (id, goal_id, title, order_index) VALUES ('p', 'g', 'Beds', 0)`)
    await query(
      `INSERT INTO goal_steps (id, goal_id, phase_id, title, done, order_index, created_at)
       VALUES ('s', 'g', 'p', 'Dig', 0, 0, '2026-01-01')`,
    )
    await query(
      `INSERT INTO tasks (id, title, category, status, created_at, updated_at)
       VALUES ('t', 'Sweep', 'Home', 'pending', '2026-01-01', '2026-01-01')`,
    )
    await query(
      `INSERT INTO notes (id, title, content, created_at) VALUES ('n', 'Other', '<p>Something else</p>', '2026-01-01')`,
    )
  })
  afterAll(end)

  test.each(pairs)('%s: %s', async (placeName, wayName) => {
    const place: Place = places[placeName]
    const way: Way = ways[wayName]
    const words = `${placeName} ${wayName}`.replaceAll('-', ' ')
    await place.begin()
    await way.before?.()
    await type(words)
    await way.go(place, words)
    if (!way.keepsCaret) await place.goOn(words)
    await type(' and plums')
    await place.end?.()
    const written = async () =>
      (await query(place.sql))
        .flatMap(({ text }) => String(text).split(/<[^>]+>/))
        .filter((text) => text.includes(words))
    await expect.poll(written).toEqual([`${words} and plums`])
  })
})
