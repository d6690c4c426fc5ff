/*
 * Shows the settings of one group or, while something is searched, the matches from all groups.
 * The entries are built from the inputs, then filtered by group or by query and drawn as cards of
 * rows. `useLinks` owns the open group and follows links in the address: it switches group, clears
 * the search, and scrolls to the row and highlights it. The saved mark is kept here too, so that a
 * row's `onTouch` can move it from one row to another.
 */
import { useDeferredValue, useEffect, useMemo, useRef, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { RotateCcw } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import type { SettingEntry } from '@/settings/rows/settingEntry.ts'
import { buildSettingEntries } from './settingEntries.tsx'
import { SettingRow } from './SettingRow.tsx'
import { cardsOf, findSettings } from './settingSearch.ts'
import { settingsGroups, type SettingsGroupId } from '@/settings/rows/settingsGroups.ts'
import { SettingsNav } from './SettingsNav.tsx'
import styles from './SettingsPage.module.css'
import { SettingsSearch } from './SettingsSearch.tsx'
import { useSavedMark } from './useSavedMark.ts'
import { useSettingInputs } from './useSettingInputs.ts'
import { useSettingResets } from './useSettingResets.ts'

const countOf = (count: number): string => `${count} ${count === 1 ? 'setting' : 'settings'}`

/** Milliseconds: the row must be drawn before it can be scrolled to. */
const scrollDelay = 80
/**
 * Milliseconds, counted from the scroll: the highlight ends 80 + 1600 = 1680 ms after the link is
 * followed.
 */
const highlightLasts = 1600

export function SettingsPage() {
  const inputs = useSettingInputs()
  const { grove, navigate } = inputs
  // Rebuilt only when `inputs` is another object, so its identity decides how often all rows are
  // drawn anew.
  const entries = useMemo(() => buildSettingEntries(inputs), [inputs])
  const [search, setSearch] = useState('')
  const { groupId, setGroupId, pointedAt } = useLinks(entries, () => setSearch(''))
  const { marked, touch } = useSavedMark()
  const { resetGroup, resetAll } = useSettingResets()
  const page = useRef<HTMLDivElement>(null)

  // The `!` holds because `groupId` comes from `isGroupId`, the default, an entry or a navigation
  // button.
  const group = settingsGroups.find(({ id }) => id === groupId)!
  // Typing stays ahead of the results; clearing the field is answered at once.
  const typed = useDeferredValue(search)
  // Gives the deferred text unless the field is blank: with "sound" typed and "sou" deferred it is
  // "sou", but an emptied field gives '' without waiting.
  const query = search.trim() && typed.trim()
  const found = query ? findSettings(entries, query) : []
  const matches = found.reduce((sum, block) => sum + block.entries.length, 0)
  const changed = entries.filter((entry) => entry.changed)
  // Decides which resets are offered: with 5 changed settings, 2 of them here, both buttons can
  // appear; with all 5 here, only the one for this section.
  const changedHere = changed.filter((entry) => entry.group === groupId).length
  // A group with neither keys nor a theme to reset shows no reset bar, even if some of its entries
  // count as changed.
  const canReset = group.resetKeys.length > 0 || group.resetTheme === true

  // The search must be cleared too, since a query hides the group's cards.
  const open = (id: SettingsGroupId) => {
    setSearch('')
    setGroupId(id)
    page.current?.scrollIntoView({ block: 'start' })
  }
  const card = (rows: readonly SettingEntry[]) => (
    <Card key={rows[0]?.id} padding="none" className={styles.card}>
      {rows.map((entry) => (
        <SettingRow
          key={entry.id}
          entry={entry}
          isSaved={marked === entry.id}
          isPointedAt={pointedAt === entry.id}
          onTouch={touch}
        />
      ))}
    </Card>
  )

  return (
    <div ref={page} className={styles.page}>
      <PageHeader title="Settings" />
      <SettingsNav
        groups={settingsGroups.filter(({ id }) => id !== 'grove' || grove.available)}
        current={query ? null : groupId}
        onOpen={open}
        onOpenProfile={() => navigate('/profile')}
      />
      <div className={`column ${styles.content}`}>
        <div className={`row ${styles.heading}`}>
          <div className="grow">
            <h2>{query ? 'Search results' : group.label}</h2>
            <p className="hint">{query ? `${countOf(matches)} for "${query}"` : group.blurb}</p>
          </div>
          <SettingsSearch value={search} onChange={setSearch} />
        </div>
        {!query && (
          <div className={`row hint ${styles.bar}`}>
            {canReset && changedHere > 0 && (
              <>
                <p>{countOf(changedHere)} changed from the default.</p>
                <Button size="sm" variant="quiet" icon={RotateCcw} onClick={() => resetGroup(group)}>
                  Reset this section
                </Button>
                {changed.length > changedHere && (
                  <Button size="sm" variant="quiet" onClick={resetAll}>
                    Reset all settings
                  </Button>
                )}
              </>
            )}
          </div>
        )}

        {!query && cardsOf(entries.filter((entry) => entry.group === groupId)).map(card)}
        {found.map((block) => (
          <section key={block.group.id} className={`column ${styles.block}`}>
            <h3>{block.group.label}</h3>
            {card(block.entries)}
          </section>
        ))}
        {query && matches === 0 && (
          <EmptyState
            icon={<EmojiIcon e="🔎" size={24} />}
            title={`No setting matches "${query}"`}
            text={'Try a simpler word like "sound", "sleep", "backup" or "shortcut".'}
          />
        )}
      </div>
    </div>
  )
}

/**
 * Narrows text from the address, which can be anything; null matches no group and fails as well.
 */
const isGroupId = (id: string | null): id is SettingsGroupId =>
  settingsGroups.some((group) => group.id === id)

/** `?group=` opens a group as the page opens; `?row=` leads to a row at any time. Both leave the address at once. */
function useLinks(entries: readonly SettingEntry[], onFollow: () => void) {
  const [query, setQuery] = useSearchParams()
  // The initializer runs only once, so `group` counts only on arrival; an unknown one opens
  // "general".
  const [groupId, setGroupId] = useState<SettingsGroupId>(() => {
    const wanted = query.get('group')
    return isGroupId(wanted) ? wanted : 'general'
  })
  /** A new object for each link: the same row can be linked twice. */
  const [target, setTarget] = useState<{ readonly id: string } | null>(null)
  const [pointedAt, setPointedAt] = useState<string | null>(null)

  const [followed, setFollowed] = useState<URLSearchParams | null>(null)
  // Compares during rendering rather than in an effect, so React draws again with the right group
  // before anything is shown. `setFollowed` ends the repetition, and the initial null makes the
  // first address count too.
  if (followed !== query) {
    setFollowed(query)
    const entry = entries.find(({ id }) => id === query.get('row'))
    // A row's own group wins over `group` in the same address. An unknown row changes nothing.
    if (entry) {
      onFollow()
      setGroupId(entry.group)
      setTarget({ id: entry.id })
    }
  }

  useEffect(() => {
    // `replace` keeps the link out of the history, so going back does not follow it again. The
    // emptied query names no row, so `target` stays and the highlight goes on.
    if (query.has('row') || query.has('group')) setQuery({}, { replace: true })
  }, [query, setQuery])

  useEffect(() => {
    if (!target) return undefined
    const scroll = setTimeout(() => {
      const row = document.querySelector<HTMLElement>(`[data-setting="${target.id}"]`)
      // The middle of a row as tall as the window would hide its title.
      const isTall = row !== null && row.clientHeight > window.innerHeight / 2
      // Somebody quick may be typing there already.
      if (!row?.contains(document.activeElement)) row?.focus()
      row?.scrollIntoView({ block: isTall ? 'start' : 'center' })
      setPointedAt(target.id)
    }, scrollDelay)
    const fade = setTimeout(() => setPointedAt(null), scrollDelay + highlightLasts)
    // A second link within the 1680 ms cancels both timers of the first; otherwise the old fade
    // would cut the new highlight short.
    return () => {
      clearTimeout(scroll)
      clearTimeout(fade)
    }
  }, [target])

  return { groupId, setGroupId, pointedAt }
}
