/*
 * Lists the diary screens to photograph, each with its data, route and steps. Longer paths are
 * chained from shared sequences, so a recovery code, the privacy settings and a locked diary are
 * all reached through the same PIN dialogs. Scenes on the same data run one after another in one
 * application and share its database, so those that set a PIN or start an entry put the sample
 * rows back through `after`.
 */
import { addDays } from 'date-fns'
import { dayKey } from '../../src/dates/dates.ts'
import { sampleDiary } from '../sample/diaryRows.ts'
import { click, clickText, inOrder, moment, seen, type, type Scene, type Step } from './scene.ts'

const diary = { data: 'week', route: 'diary' } as const

/**
 * Waits for the password field before typing the PIN. Tab then leads to the second field, which
 * takes the same PIN again. The sequence ends on the recovery code's text, which is where
 * `keepCode` has to begin.
 */
const protect = inOrder(
  clickText('Protect', 'main header'),
  clickText('Choose a PIN'),
  seen('input[type=password]'),
  type('2468'),
  (page) => page.keyboard.press('Tab'),
  type('2468'),
  (page) => page.keyboard.press('Enter'),
  seen('::-p-text(only this once)'),
)
const keepCode = inOrder(clickText('I saved my recovery code'), click('Done'))

/** The other scenes find the same diary, without a PIN. */
const startOver: Step = async (page) => {
  // The callback turns a day offset and a time into a timestamp counted from `moment`, where the
  // pages' clock starts too: -1 and 08:30 give the day before `moment` with T08:30:00.000Z.
  const rows = sampleDiary((days, time) => `${dayKey(addDays(moment, days))}T${time}:00.000Z`).diary_entries!
  // The rows go in as an argument, because this function runs in the page and can't see variables
  // from here.
  await page.evaluate(async (entries) => {
    // The deletes come first, so no entry or PIN of the last scene stays beside the sample. Keys
    // and values of a row come in the same order, so { id, mood } gives (id, mood) VALUES (?, ?)
    // with matching parameters.
    await window.AppBridge!.dbBatch([
      { sql: 'DELETE FROM diary_entries' },
      { sql: 'DELETE FROM diary_vault' },
      ...entries.map((entry) => ({
        sql: `INSERT INTO diary_entries (${Object.keys(entry).join(', ')}) VALUES (${Object.keys(entry)
          .map(() => '?')
          .join(', ')})`,
        params: Object.values(entry),
      })),
    ])
  }, rows)
}

const warmEvening = inOrder(clickText('The first warm evening'), seen('.ProseMirror'))

/**
 * `diary` is spread first, so that a scene's own data or route wins over it.
 */
export const diaryScenes: readonly Scene[] = [
  { ...diary, name: 'diary' },
  { ...diary, name: 'diary-empty', data: 'empty' },
  { ...diary, name: 'diary-page', steps: warmEvening },
  { ...diary, name: 'diary-small', size: [1000, 700], steps: warmEvening },
  {
    ...diary,
    name: 'diary-prompt',
    route: 'diary?new=prompt',
    steps: inOrder(seen('.ProseMirror'), click('New entry')),
    after: startOver,
  },
  {
    ...diary,
    name: 'diary-check-in',
    route: 'diary?new=checkin',
    steps: inOrder(
      seen('main textarea'),
      (page) => page.locator('::-p-aria([name="Low"][role="radio"])').click(),
      clickText('More feelings'),
      clickText('More tags'),
      click('Stickers'),
      click('Sticker Sleepy'),
    ),
    after: startOver,
  },
  { ...diary, name: 'diary-delete', steps: inOrder(warmEvening, click('Delete entry')) },
  {
    ...diary,
    name: 'diary-sticker-maker',
    steps: inOrder(
      warmEvening,
      click('Stickers'),
      click('Photos'),
      click('Make a sticker from a photo'),
      seen('::-p-text(Choose a photo)'),
    ),
  },
  {
    ...diary,
    name: 'diary-entry',
    route: 'diary?new=gratitude',
    steps: inOrder(
      seen('.ProseMirror'),
      (page) => page.locator('::-p-aria([name="Good"][role="radio"])').click(),
      click('calm'),
      click('Stickers'),
    ),
    after: startOver,
  },
  { ...diary, name: 'diary-insights', steps: clickText('Insights', 'main'), after: startOver },
  { ...diary, name: 'diary-export', steps: click('Export') },
  { ...diary, name: 'diary-recovery-code', steps: protect, after: startOver },
  {
    ...diary,
    name: 'diary-privacy',
    steps: inOrder(protect, keepCode, click('Privacy settings')),
    after: startOver,
  },
  { ...diary, name: 'diary-locked', steps: inOrder(protect, keepCode, click('Lock')), after: startOver },
  {
    ...diary,
    name: 'diary-recover',
    steps: inOrder(protect, keepCode, click('Lock'), clickText('Forgot PIN?')),
    after: startOver,
  },
]
