import { useCallback, useEffect, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import type { SocialAnswers } from '@bridge/grove.ts'
import type { ServiceResult } from '@bridge/status.ts'
import { useGrove, type Answer } from '@/friends/groveStore.tsx'
import { onSocialChanged, socialApi } from '@/platform/index.ts'
import { Card } from '@/ui/controls/Card.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { WayBack } from '@/ui/page/topBar.tsx'
import { GrovePersonCard } from '../people/GrovePersonCard.tsx'

type Visit = ServiceResult<SocialAnswers['person']>

/** Whoever is no longer shown to me leaves their open page with the card that they had, as somebody I don't know yet. */
const afterAnswer =
  (answer: Visit) =>
  (held: Visit | null): Visit => {
    if (answer.ok || !held?.ok) return answer
    if (answer.error.code !== 'not_found') return held
    const stranger = { iFollow: null, followsMe: false, snapshot: null, shared: [] }
    return { ...held, person: { ...held.person, ...stranger } }
  }

/** The person as Grove last told of them, read again whenever it hears of a change; null before the first answer. */
function useVisit(userId: string): readonly [visit: Visit | null, reload: () => Promise<void>] {
  const { lastRefreshedAt } = useGrove().status
  const [visit, setVisit] = useState<Visit | null>(null)
  const reload = useCallback(
    () => socialApi.person(userId).then((answer) => setVisit(afterAnswer(answer))),
    [userId],
  )
  useEffect(() => {
    void reload()
    return onSocialChanged(({ parts }) => {
      if (parts.includes('grove') || parts.includes('members')) void reload()
    })
  }, [reload, lastRefreshedAt])
  return [visit, reload]
}

/** The page of one friend. */
export function GrovePersonPage({ userId }: { readonly userId: string }) {
  const { status, lists, growWith, stopGrowingWith, blockPerson } = useGrove()
  const navigate = useNavigate()
  const [visit, reload] = useVisit(userId)
  const then =
    <Person,>(act: (person: Person) => Promise<Answer>, next: () => unknown) =>
    async (person: Person): Promise<void> => {
      if ((await act(person)).ok) await next()
    }

  return (
    <>
      <WayBack onClick={() => void navigate('/grove')}>Grove</WayBack>
      {visit?.ok && (
        <GrovePersonCard
          person={visit.person}
          since={lists.followers.find((follower) => follower.userId === userId)?.since}
          offline={status.state === 'offline' || visit.stale}
          cachedAt={visit.cachedAt}
          onGrow={then(growWith, reload)}
          onStop={then(stopGrowingWith, reload)}
          onBlock={(person) => void then(blockPerson, () => navigate('/grove'))(person)}
        />
      )}
      {visit && !visit.ok && (
        <>
          <PageHeader title="Friend" />
          <Card role="status">
            <EmptyState compact title={visit.error.message || 'Could not open that person.'} />
          </Card>
        </>
      )}
    </>
  )
}
