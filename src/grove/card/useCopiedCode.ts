import { useEffect, useState } from 'react'
import { useGrove } from '@/friends/groveStore.tsx'

const shownMs = 1600

/** Copies my grove code, and knows for a moment that it has. */
export function useCopiedCode(): { readonly copied: boolean; readonly copy: () => void } {
  const { copyCode } = useGrove()
  const [copiedAt, setCopiedAt] = useState(0)
  useEffect(() => {
    if (copiedAt === 0) return
    const timer = setTimeout(() => setCopiedAt(0), shownMs)
    return () => clearTimeout(timer)
  }, [copiedAt])
  return {
    copied: copiedAt > 0,
    copy: () => void copyCode().then((done) => done && setCopiedAt(Date.now())),
  }
}
