import { createContext, useContext, useEffect, useMemo, type ReactNode } from 'react'
import { isRecord } from '@/platform/index.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'

type LocalUser = { readonly email: string; readonly name?: string; readonly minutes_used?: number }

const placeholder: LocalUser = { email: 'local@pellmora.invalid', name: 'Local Hero', minutes_used: 0 }

const localUser = storedValue<LocalUser>({
  key: 'pellmora_user',
  fallback: placeholder,
  parse: (stored) => (isRecord(stored) ? (stored as LocalUser) : undefined),
})

type LocalUserValue = {
  readonly currentUser: LocalUser
  readonly loading: false
  readonly signup: () => Promise<{ email: string }>
  readonly login: () => Promise<{ email: string }>
  readonly logout: () => void
}

const LocalUserContext = createContext<LocalUserValue | null>(null)

export const useLocalUser = (): LocalUserValue | null => useContext(LocalUserContext)

/** The user of this PC before any account: counts the minutes that the application has been open. */
export function LocalUserProvider({ children }: { readonly children: ReactNode }) {
  const [currentUser, setCurrentUser] = useStored(localUser)

  useEffect(() => {
    const timer = setInterval(
      () => setCurrentUser((user) => ({ ...user, minutes_used: (user.minutes_used ?? 0) + 1 })),
      60_000,
    )
    return () => clearInterval(timer)
  }, [setCurrentUser])

  const value = useMemo<LocalUserValue>(() => {
    const answer = async () => ({ email: placeholder.email })
    return {
      currentUser,
      loading: false,
      signup: answer,
      login: answer,
      logout: () => void setCurrentUser({ email: placeholder.email, minutes_used: 0 }),
    }
  }, [currentUser, setCurrentUser])

  return <LocalUserContext.Provider value={value}>{children}</LocalUserContext.Provider>
}
