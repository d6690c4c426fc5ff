import { useCallback, useEffect, useEffectEvent, useState, type ReactNode } from 'react'
import { useBlocker, type BlockerFunction } from 'react-router-dom'
import { PageForms, type PageForm } from '@/ui/dialogs/pageForms.ts'
import { pageOf } from '@/ui/page/pageOf.ts'

/** The one on top stands in the one below it, so it comes first. */
async function letGo(forms: readonly PageForm[]): Promise<boolean> {
  for (const form of forms.toReversed()) if (form.isHeld() && !(await form.letGo())) return false
  return true
}

/** Whatever changes the page, the forms that would go with it are asked first. */
export function HeldPage({ children }: { readonly children: ReactNode }) {
  const [forms] = useState<PageForm[]>(() => [])
  const blocker = useBlocker(
    useCallback<BlockerFunction>(
      ({ currentLocation, nextLocation }) =>
        // What an address asks of the open page takes the place of its forms, too.
        (nextLocation.search !== '' || pageOf(nextLocation) !== pageOf(currentLocation)) &&
        forms.some((form) => form.isHeld()),
      [forms],
    ),
  )
  const isBlocked = blocker.state === 'blocked'
  // Of several ways that were tried meanwhile, the last one is gone.
  const answer = useEffectEvent((isFree: boolean) => (isFree ? blocker.proceed?.() : blocker.reset?.()))
  useEffect(() => {
    // A form that was just closed or saved is gone by now, and nobody is asked.
    if (isBlocked) void letGo(forms).then(answer)
  }, [isBlocked, forms])
  return <PageForms value={forms}>{children}</PageForms>
}
