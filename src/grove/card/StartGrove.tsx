import { useState } from 'react'
import { useGrove } from '@/friends/groveStore.tsx'
import { useProfile } from '@/settings/profile.tsx'
import { Card } from '@/ui/controls/Card.tsx'
import { GroveStatusNote } from './GroveStatusNote.tsx'
import { StartGroveForm } from './StartGroveForm.tsx'

const notThere = {
  code: 'unavailable',
  message: 'Grove is not available right now. Your data is safe on this PC.',
}

/** The way to a card for somebody who is signed in and has none, or why there is no way now. */
export function StartGrove() {
  const { status, busy, startGrove } = useGrove()
  const { profile } = useProfile()
  const [error, setError] = useState('')
  if (status.state === 'off')
    return <GroveStatusNote status={{ ...status, state: 'error', error: notThere }} />
  if (status.state !== 'needsProfile' && status.state !== 'ready') return <GroveStatusNote status={status} />

  async function start(name: string, avatar: string | null): Promise<void> {
    setError('')
    const answer = await startGrove(name, avatar)
    if (!answer.ok) setError(answer.error?.message || 'Could not start your grove. Try again in a moment.')
  }
  return (
    <Card padding="lg">
      <StartGroveForm
        profile={profile}
        busy={busy}
        error={error}
        onStart={(name, avatar) => void start(name, avatar)}
      />
    </Card>
  )
}
