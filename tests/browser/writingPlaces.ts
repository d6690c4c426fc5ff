import { eventually } from './eventually.ts'
import { button, comeBackAt, go, keys, press, see, seesNow, turnTo, type } from './writer.ts'

/** Where somebody writes. */
export type Place = {
  /** Its page in the sidebar. */
  readonly page: string
  /** Opens it, with the caret where the words belong. */
  readonly begin: () => Promise<unknown>
  /** On its page, finds it again by the words in it and puts the caret behind them. */
  readonly goOn: (words: string) => Promise<unknown>
  /** Ends the writing, where it is not saved as it is typed. */
  readonly end?: () => Promise<unknown>
  /** Every text that the database holds of this kind, as `text`. */
  readonly sql: string
}

const editor = '.ProseMirror'
const title = '[aria-label="Title"]'
const dialog = '[role="dialog"]'

const ofRow = (field: string, list: string) => async (words: string) => {
  // It may still be open.
  await eventually(async () => {
    if (await seesNow(field)) return
    await press(`${list} ::-p-text(${words})`)
    throw new Error('Not open yet')
  })
  await turnTo(field)
}

const diary = (kind: string, field: string): Place => ({
  page: 'diary',
  begin: async () => {
    await go(`diary?new=${kind}`)
    await see(`${field}:focus`)
  },
  goOn: ofRow(field, 'aside'),
  sql: 'SELECT content AS text FROM diary_entries',
})

const newNote = async () => {
  await go('notes')
  await button('New')
  await press('[role="menu"] ::-p-text(Blank note)')
  await see(`${title}:focus`)
}

const form = (
  page: string,
  name: string,
  field: string,
  end: () => Promise<unknown>,
  sql: string,
): Place => ({
  page,
  begin: async () => {
    await go(page)
    await press(`main ::-p-aria([name="${name}"][role="button"])`)
    await see(`${field}:focus`)
  },
  goOn: () => turnTo(field),
  end,
  sql,
})

/** Words of a goal that become a field when they are pressed. */
function words(hint: string, field: string, sql: string): Place {
  const open = async () => {
    await go('goals/g')
    await press(`[title="${hint}"]`)
    await see(`${field}:focus`)
  }
  return {
    page: 'goals',
    begin: async () => {
      await open()
      await keys('Control+A')
    },
    goOn: async () => {
      await open()
      await keys('End')
    },
    end: () => keys('Enter'),
    sql,
  }
}

/** A line that Enter sends. It is begun while the one before is still being written; `when` is what the calendar needs. */
const line = (page: string, route: string, field: string, sql: string, when = ''): Place => ({
  page,
  begin: async () => {
    await go(route)
    await turnTo(field)
    await type(`Bread${when}`)
    await keys('Enter')
  },
  goOn: async () => {
    await go(route)
    await turnTo(field)
  },
  end: async () => {
    await type(when)
    await keys('Enter')
  },
  sql,
})

const tasks = 'SELECT title AS text FROM tasks'
const events = 'SELECT title AS text FROM events'
const notes = 'SELECT title AS text FROM notes'
const steps = 'SELECT title AS text FROM goal_steps'

const plan = '[aria-label="Top 1 for tomorrow"]'
const wentWell = `${dialog} input[type="text"]`

export const places = {
  entry: diary('free', editor),
  'check-in': diary('checkin', '[aria-label="A few words"]'),
  note: {
    page: 'notes',
    begin: async () => {
      await newNote()
      await see(editor)
      await keys('Enter')
      await see(`${editor}:focus`)
    },
    goOn: ofRow(editor, 'main'),
    sql: 'SELECT content AS text FROM notes',
  },
  'title of a note': { page: 'notes', begin: newNote, goOn: ofRow(title, 'main'), sql: notes },
  label: {
    page: 'notes',
    begin: async () => {
      await go('notes')
      await button('New label')
      await see('[aria-label="Label name"]:focus')
    },
    goOn: async (words) => {
      await press(`[aria-label="Rename ${words}"]`)
      await keys('End')
    },
    end: () => keys('Enter'),
    sql: 'SELECT name AS text FROM labels',
  },
  event: form('calendar', 'New', `${dialog} ${title}`, () => keys('Enter'), events),
  task: form(
    'tasks',
    'New task',
    '[aria-label="Task title"]',
    async () => {
      await press(`${dialog} ::-p-text(30m)`)
      await keys('Control+Enter')
    },
    tasks,
  ),
  'reason of a goal': words(
    'Click to edit',
    '[aria-label="Why this matters"]',
    'SELECT why AS text FROM goals',
  ),
  step: words('Click to rename', '[aria-label="Step title"]', steps),
  'line of Today': line('today', '', '[aria-label="New task"]', tasks),
  'line of Tasks': line('tasks', 'tasks', '[aria-label="Quick add a task"]', tasks),
  'line of the calendar': line('calendar', 'calendar', '[aria-label="Quick add"]', events, ' 9pm'),
  'line of Notes': line('notes', 'notes', '[aria-label="Quick capture"]', notes),
  'next step': line('goals', 'goals/g', '[aria-label="New step"]', steps),
  'plan for tomorrow': {
    page: 'wellness',
    begin: async () => {
      await go('wellness?winddown=1')
      await turnTo(plan)
    },
    goOn: async () => {
      if (!(await seesNow(plan))) await go('wellness?winddown=1')
      await turnTo(plan)
    },
    end: () => press(`${dialog} [type="submit"]`),
    sql: tasks,
  },
  'good of the day': {
    page: 'today',
    begin: async () => {
      await go('')
      await comeBackAt(1, '20:00')
      await see('::-p-text(Take one slow breath.)')
      await keys('Space')
      await turnTo(wentWell)
    },
    goOn: () => turnTo(wentWell),
    end: () => keys('Enter'),
    sql: 'SELECT content AS text FROM diary_entries',
  },
} as const satisfies Readonly<Record<string, Place>>
