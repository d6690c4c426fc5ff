import { createContext, useContext, useEffect } from 'react'
import { useLatest } from '../page/useLatest.ts'

/** A form that is gone once its page is. */
export type PageForm = {
  /** Whether it holds what would then be lost. */
  readonly isHeld: () => boolean
  /** Asks the user, and answers true when the form has been given up. */
  readonly letGo: () => Promise<boolean | undefined>
}

/** The forms that are open in a page, the last one on top; null for what stays when the page changes. */
export const PageForms = createContext<PageForm[] | null>(null)

/** The page stays while `isHeld` says so, and changes after all once `letGo` has answered true. */
export function useHeldPage(isHeld: PageForm['isHeld'], letGo: PageForm['letGo']): void {
  const forms = useContext(PageForms)
  const latest = useLatest({ isHeld, letGo })
  useEffect(() => {
    if (!forms) return undefined
    const form: PageForm = {
      isHeld: () => latest.current.isHeld(),
      letGo: () => latest.current.letGo(),
    }
    forms.push(form)
    return () => void forms.splice(forms.indexOf(form), 1)
  }, [forms, latest])
}
