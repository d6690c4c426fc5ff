import { useEffect, type ReactNode } from 'react'
import { isRecord } from '@/platform/index.ts'
import { storedValue } from '@/store/storedValue.ts'

type LocalUser = { readonly email: string; readonly name?: string; readonly minutes_used?: number }

const placeholder: LocalUser = { email: 'local@pellmora.invalid', name: 'Local Hero', minutes_used: 0 }

const localUser = storedValue<LocalUser>({
  key: 'pellmora_user',
  fallback: placeholder,
  parse: (stored) => (isRecord(stored) ? (stored as LocalUser) : undefined),
})

/** The user of this PC before any account: counts the minutes that the application has been open. */
export function LocalUserProvider({ children }: { readonly children: ReactNode }) {
  useEffect(() => {
    const count = () => localUser.set((user) => ({ ...user, minutes_used: (user.minutes_used ?? 0) + 1 }))
    const timer = setInterval(count, 60_000)
    return () => clearInterval(timer)
  }, [])
  return children
}
