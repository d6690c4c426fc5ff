import { useState } from 'react'
import { LeafDialog } from '@/friends/LeafDialog.tsx'
import { leafSent, leafTargetToday } from '@/friends/leafMemory.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Leaf } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'

type LeafButtonProps = { readonly person: { readonly userId: string; readonly name: string } }

/** Sends a leaf, or says that today's has been sent. */
export function LeafButton({ person }: LeafButtonProps) {
  const [isOpen, setIsOpen] = useState(false)
  const isSent = leafSent(person.userId, 'profile', leafTargetToday(useNow()))
  return (
    <>
      <Button variant="soft" icon={isSent ? Check : Leaf} onClick={() => setIsOpen(true)}>
        {isSent ? 'Sent' : 'Send a leaf'}
      </Button>
      <LeafDialog person={person} isOpen={isOpen} onClose={() => setIsOpen(false)} />
    </>
  )
}
