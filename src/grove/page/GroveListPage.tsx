import { useEffect, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router-dom'
import { useGrove } from '@/friends/groveStore.tsx'
import { TimeAgo } from '@/friends/TimeAgo.tsx'
import { LeafDialog } from '@/friends/LeafDialog.tsx'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Search, UserPlus } from '@/ui/icons/icons.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { GroveCodeCard } from '../card/GroveCodeCard.tsx'
import { GroveStatusNote } from '../card/GroveStatusNote.tsx'
import { MyGroveCard } from '../card/MyGroveCard.tsx'
import { useCopiedCode } from '../card/useCopiedCode.ts'
import { GrovePersonRow, type GroveListKind, type ListedPerson } from '../people/GrovePersonRow.tsx'
import { useHeldPeople } from '../people/useHeldPeople.ts'
import { AddFriendDialog } from './AddFriendDialog.tsx'
import styles from './page.module.css'

export const groveListTabs: readonly {
  readonly id: GroveListKind
  readonly label: string
  readonly empty: string
}[] = [
  {
    id: 'following',
    label: 'You grow with',
    empty: 'Your grove is quiet. Share your grove code with a friend, or add theirs.',
  },
  {
    id: 'followers',
    label: 'Growing with you',
    empty: 'Nobody is growing with you yet. Share your grove code so a friend can ask.',
  },
  { id: 'requests', label: 'Requests', empty: 'No requests right now.' },
]

const matches = ({ name, about }: ListedPerson, search: string): boolean =>
  `${name} ${about ?? ''}`.toLowerCase().includes(search.toLowerCase())

/** Whether the address asks to add a friend; what it asks for is taken out of it. */
function useAsked(): readonly [isAdding: boolean, setIsAdding: (isAdding: boolean) => void] {
  const [query, setQuery] = useSearchParams()
  const asksToAdd = Boolean(query.get('add'))
  const asks = asksToAdd || Boolean(query.get('code'))
  const [isAdding, setIsAdding] = useState(false)
  if (asksToAdd && !isAdding) setIsAdding(true)
  useEffect(() => {
    if (asks) setQuery({}, { replace: true })
  }, [asks, setQuery])
  return [isAdding, setIsAdding]
}

/** My card and code, and the people I grow with. */
export function GroveListPage() {
  const grove = useGrove()
  const { lists, status, me, busy, reloadLists } = grove
  const navigate = useNavigate()
  const [chosen, setChosen] = useState<GroveListKind>('following')
  const [typed, setTyped] = useState('')
  const [isAdding, setIsAdding] = useAsked()
  const [leafFor, setLeafFor] = useState<ListedPerson | null>(null)
  const { copied, copy } = useCopiedCode()
  useEffect(() => void reloadLists({ fresh: true }), [reloadLists])

  const now = useNow()
  const isOffline = status.state === 'offline'
  const { people: asking, onClickCapture } = useHeldPeople(lists.requests, chosen)
  // Who was answered, and not who was blocked.
  const requests = asking.filter(({ userId }) => !lists.blocked.some((person) => person.userId === userId))
  const tabs = groveListTabs.filter(({ id }) => id !== 'requests' || requests.length > 0)
  const tab = tabs.find(({ id }) => id === chosen) ?? groveListTabs[0]!
  if (tab.id !== chosen) setChosen(tab.id)
  const isRequests = tab.id === 'requests'
  const search = typed.trim()
  const listed: readonly ListedPerson[] = isRequests ? requests : lists[tab.id]
  const people = listed.filter((person) => matches(person, search))
  const followed = new Set(lists.following.map(({ userId }) => userId))

  return (
    <>
      <PageHeader title="Grove">
        <Button
          variant="primary"
          icon={UserPlus}
          disabled={isOffline}
          title={isOffline ? 'Needs the internet' : undefined}
          onClick={() => setIsAdding(true)}
        >
          Add a friend
        </Button>
      </PageHeader>
      {me && (
        <Card className={styles.mine}>
          <MyGroveCard me={me} />
          <GroveCodeCard
            me={me}
            busy={busy || isOffline}
            copied={copied}
            onCopy={copy}
            onRotate={() => void grove.rotateWithConfirm()}
          />
        </Card>
      )}
      <GroveStatusNote status={status} />
      {isOffline && !status.lastRefreshedAt && lists.cachedAt && (
        <OfflineLine>
          Last updated <TimeAgo time={lists.cachedAt} />.
        </OfflineLine>
      )}
      <div className={styles.people}>
        <div className={`wrap ${styles.tools}`}>
          <Segmented
            tabs
            label="Your grove"
            value={tab.id}
            options={tabs.map(({ id, label }) => ({ value: id, label: `${label} (${lists[id].length})` }))}
            onChange={setChosen}
          />
          <TextInput
            type="search"
            icon={Search}
            value={typed}
            onChange={setTyped}
            aria-label="Search your grove"
            placeholder="Search your grove"
            className={styles.search}
          />
        </div>
        {people.length === 0 ? (
          lists.loaded && (
            <Card>
              <EmptyState compact title={search ? `No one in this list matches "${search}".` : tab.empty} />
            </Card>
          )
        ) : (
          <Card padding="none">
            <ul onClickCapture={isRequests ? onClickCapture : undefined}>
              {people.map((person) => (
                <GrovePersonRow
                  key={person.userId}
                  person={person}
                  kind={tab.id}
                  now={now}
                  offline={isOffline}
                  onOpen={({ userId }) => void navigate(`/grove/${encodeURIComponent(userId)}`)}
                  onGrow={tab.id === 'followers' && !followed.has(person.userId) ? grove.growWith : undefined}
                  onRespond={grove.respondTo}
                  onStop={(friend) => void grove.stopGrowingWith(friend)}
                  onRemove={(friend) => void grove.removeFollower(friend)}
                  onBlock={(friend) => void grove.blockPerson(friend)}
                  onLeaf={setLeafFor}
                />
              ))}
            </ul>
          </Card>
        )}
      </div>
      <AddFriendDialog
        isOpen={isAdding}
        onClose={() => setIsAdding(false)}
        onGrow={grove.growWith}
        offline={isOffline}
      />
      <LeafDialog person={leafFor} isOpen={leafFor !== null} onClose={() => setLeafFor(null)} />
    </>
  )
}
