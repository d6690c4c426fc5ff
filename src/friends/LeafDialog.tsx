import { useState } from 'react'
import { LEAF_WORDS, type LeafKind, type LeafWord } from '@bridge/groveRules.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { takeFocus } from '@/ui/dialogs/focusable.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check } from '@/ui/icons/icons.tsx'
import { useGrove } from './groveStore.tsx'
import styles from './LeafDialog.module.css'
import { leafSent, leafTargetToday } from './leafMemory.ts'
import { leafWordLabels } from './leafWords.ts'

type LeafDialogProps = {
  readonly person: { readonly userId: string; readonly name: string } | null | undefined
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly kind?: LeafKind
  /** What the leaf is about; by default the person's day. */
  readonly targetId?: string
}

/** One kind word for a friend. */
export function LeafDialog({ person, isOpen, ...rest }: LeafDialogProps) {
  return isOpen && person ? <OpenLeafDialog person={person} {...rest} /> : null
}

function OpenLeafDialog({
  person,
  onClose,
  kind = 'profile',
  targetId = leafTargetToday(),
}: Omit<LeafDialogProps, 'isOpen'> & { readonly person: NonNullable<LeafDialogProps['person']> }) {
  const { sendLeaf } = useGrove()
  const { run, isBusy } = useInFlight()
  const [result, setResult] = useState(() => (leafSent(person.userId, kind, targetId) ? 'sent' : null))

  const send = (word: LeafWord) =>
    run(async () => {
      const { ok, state } = await sendLeaf(person, word, { kind, targetId })
      if (ok) setResult(state === 'queued' ? 'queued' : 'sent')
    })

  return (
    <Modal
      isOpen
      onClose={onClose}
      size="sm"
      title={`Send ${person.name} a leaf`}
      footer={
        result ? (
          <Button key="done" variant="primary" ref={takeFocus} onClick={onClose}>
            Done
          </Button>
        ) : (
          <Button onClick={onClose}>Cancel</Button>
        )
      }
    >
      {result ? (
        <p role="status" className={`row ${styles.done}`}>
          <Check size={18} />
          {result === 'queued' ? "Will send when you're online." : 'Sent'}
        </p>
      ) : (
        <>
          <p>One kind word. {person.name} sees it in their bell.</p>
          <div className={styles.words}>
            {LEAF_WORDS.map((word) => (
              <Button key={word} size="lg" variant="soft" disabled={isBusy()} onClick={() => void send(word)}>
                {leafWordLabels[word]}
              </Button>
            ))}
          </div>
        </>
      )}
    </Modal>
  )
}
