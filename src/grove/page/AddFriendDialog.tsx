import { useId, useRef, useState } from 'react'
import { normalizeCode } from '@bridge/groveRules.ts'
import type { FoundPerson } from '@bridge/grove.ts'
import { formatCodeLive } from '@/friends/groveCode.ts'
import type { GroveActions } from '@/friends/groveStore.tsx'
import { GroveFace } from '@/friends/GroveFace.tsx'
import { OfflineLine } from '@/friends/OfflineLine.tsx'
import { socialApi } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { takeFocus } from '@/ui/dialogs/focusable.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check } from '@/ui/icons/icons.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import styles from './page.module.css'

type AddFriendDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly onGrow: GroveActions['growWith']
  readonly offline: boolean
}

type Found = { readonly person: FoundPerson; readonly outcome: 'accepted' | 'pending' | null }

const relationText = ({ person: { name, relation }, outcome }: Found): string => {
  if (outcome === 'accepted') return `You're growing with ${name} now.`
  if (outcome === 'pending') return `Requested. ${name} chooses whether to say yes.`
  if (relation === 'accepted') return `You already grow with ${name}.`
  return relation === 'pending' ? `Requested. Waiting for ${name}.` : ''
}

/** Finds a friend by their code. Each opening starts clean. */
export const AddFriendDialog = ({ isOpen, ...props }: AddFriendDialogProps) =>
  isOpen ? <OpenAddFriendDialog {...props} /> : null

function OpenAddFriendDialog({ onClose, onGrow, offline }: Omit<AddFriendDialogProps, 'isOpen'>) {
  const formId = useId()
  const field = useRef<HTMLInputElement>(null)
  const { run, isBusy } = useInFlight()
  const [code, setCode] = useState('')
  const latestCode = useLatest(code)
  const [error, setError] = useState('')
  const [found, setFound] = useState<Found | null>(null)
  const busy = isBusy()
  const canFind = normalizeCode(code) !== null && !busy && !offline
  const isSettled = found !== null && (found.outcome !== null || found.person.relation !== 'none')

  const type = (text: string) => {
    setCode(formatCodeLive(text))
    setError('')
    setFound(null)
  }

  const find = () =>
    run(async () => {
      setError('')
      setFound(null)
      const answer = await socialApi.findByCode(code)
      // Somebody who types on asks for somebody else.
      if (latestCode.current !== code) return
      if (answer.ok) setFound({ person: answer.person, outcome: null })
      else setError(answer.error.message || 'Could not look that up. Try again in a moment.')
    })

  const grow = (person: FoundPerson) =>
    run(async () => {
      const answer = await onGrow(person)
      if (answer.ok) setFound({ person, outcome: answer.status === 'accepted' ? 'accepted' : 'pending' })
      else setError(answer.error?.message || 'That did not work. Try again in a moment.')
    })

  return (
    <Modal
      isOpen
      onClose={onClose}
      size="sm"
      title="Add a friend by grove code"
      initialFocus={field}
      footer={
        isSettled ? (
          <Button key="done" variant="primary" ref={takeFocus} onClick={onClose}>
            Done
          </Button>
        ) : (
          <>
            <Button onClick={onClose}>Cancel</Button>
            <Button type="submit" form={formId} variant={found ? 'secondary' : 'primary'} disabled={!canFind}>
              {busy && !found ? 'Looking…' : 'Find'}
            </Button>
          </>
        )
      }
    >
      <form
        id={formId}
        className={styles.add}
        onSubmit={(event) => {
          event.preventDefault()
          if (canFind) void find()
        }}
      >
        <Field label="Their grove code" error={error}>
          <TextInput
            ref={field}
            size="lg"
            value={code}
            onChange={type}
            placeholder="PEL-7K3M-QX9P"
            autoComplete="off"
            spellCheck={false}
          />
        </Field>
        {offline && (
          <OfflineLine>
            You&apos;re offline. Adding a friend needs the internet; everything else works as usual.
          </OfflineLine>
        )}
        {found && (
          <div className={`row ${styles.found}`}>
            <GroveFace value={found.person.avatar} name={found.person.name} size={44} />
            <div role="status">
              <b>{found.person.name}</b>
              {isSettled && (
                <span>
                  {found.outcome && <Check size={15} />}
                  {relationText(found)}
                </span>
              )}
            </div>
            {!isSettled && (
              <Button variant="primary" disabled={busy || offline} onClick={() => void grow(found.person)}>
                Grow with
              </Button>
            )}
          </div>
        )}
      </form>
    </Modal>
  )
}
