import { describe, expect, it, vi } from 'vitest'
import { defaultSettings } from '@/settings/defaultSettings.ts'
import { flatNavItems } from '../navigation.ts'
import { doItems, goItems } from './paletteItems.ts'
import { findPaletteGroups } from './paletteSearch.ts'

const { shortcuts } = defaultSettings
const signedOut = {
  available: true,
  signedIn: false,
  syncOn: false,
  openAccount: vi.fn(),
  signOut: vi.fn(),
  syncNow: vi.fn(),
  goToSyncSettings: vi.fn(),
}

function rowsFor(options: { rewardsEnabled?: boolean; account?: Partial<typeof signedOut> } = {}) {
  const common = { groveOn: false, shortcuts }
  return {
    go: goItems({ ...common, screens: flatNavItems(options) }),
    actions: doItems({
      ...common,
      account: { ...signedOut, ...options.account },
      startTour: vi.fn(),
      timestamp: 1,
    }),
    settings: Array.from({ length: 9 }, (_, index) => ({
      id: `set-${index}`,
      label: `Dark ${index}`,
      icon: () => null,
      to: `/settings?row=${index}`,
      hay: 'dark appearance',
    })) as unknown as ReturnType<typeof goItems>,
  }
}
const idsFor = (query: string, options?: Parameters<typeof rowsFor>[0]) =>
  findPaletteGroups(rowsFor(options), query).flatMap((group) => group.items.map(({ id }) => id))

describe('what the palette finds', () => {
  it('offers screens and actions before anything is typed, and no settings', () => {
    expect(findPaletteGroups(rowsFor(), '  ').map((group) => group.label)).toEqual(['Go to', 'Do'])
  })

  it.each([
    ['deep work', ['go-focus']],
    ['  WORK   deep ', ['go-focus']],
    ['deep play', []],
    ['coins', ['go-momentum']],
    ['dark', ['set-0', 'set-1', 'set-2', 'set-3', 'set-4', 'set-5']],
  ])('finds for "%s" the rows that hold every word', (query, ids) => {
    expect(idsFor(query)).toEqual(ids)
  })

  it('does not lead to a screen that is switched off', () => {
    expect(idsFor('coins', { rewardsEnabled: false })).toEqual([])
  })

  it.each([
    ['without accounts', { available: false }, []],
    ['signed out', {}, ['do-signin', 'do-signup']],
    ['signed in, sync off', { signedIn: true }, ['do-syncsettings', 'do-signout']],
    ['signed in, sync on', { signedIn: true, syncOn: true }, ['do-syncnow', 'do-syncsettings', 'do-signout']],
  ])('offers the account actions that fit: %s', (_, account, ids) => {
    const shown = rowsFor({ account }).actions.map(({ id }) => id)
    expect(shown.filter((id) => /sync|sign/.test(id))).toEqual(ids)
  })
})
