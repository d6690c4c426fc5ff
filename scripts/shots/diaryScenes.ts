import { click, clickText, inOrder, seen, type, type Scene, type Step } from './scene.ts'

const diary = { data: 'week', route: 'diary' } as const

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

/** The other scenes find a diary without entries and without a PIN. */
const startOver: Step = async (page) => {
  await page.evaluate(async () => {
    for (const table of ['diary_entries', 'diary_vault'])
      await window.AppBridge!.dbQuery(`DELETE FROM ${table}`)
  })
}

export const diaryScenes: readonly Scene[] = [
  { ...diary, name: 'diary' },
  { ...diary, name: 'diary-small', size: [1000, 700] },
  {
    ...diary,
    name: 'diary-entry',
    route: 'diary?new=gratitude',
    steps: inOrder(seen('.ProseMirror'), clickText('Good'), clickText('calm'), click('Stickers')),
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
]
