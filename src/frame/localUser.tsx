import { createContext, useContext, useEffect, useMemo, useState, type ReactNode } from 'react'
import { isRecord, readStoredJson, writeStored } from '@/platform/index.ts'

type LocalUser = { readonly email: string; readonly name?: string; readonly minutes_used?: number }

const storageKey = 'pellmora_user'
const placeholder: LocalUser = { email: 'local@pellmora.invalid', name: 'Local Hero', minutes_used: 0 }

function readUser(): LocalUser {
  const stored = readStoredJson(storageKey)
  return isRecord(stored) ? (stored as LocalUser) : placeholder
}

const storeUser = (user: LocalUser) => writeStored(storageKey, JSON.stringify(user))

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
  const [currentUser, setCurrentUser] = useState(readUser)

  useEffect(() => {
    const timer = setInterval(() => {
      const stored = readUser()
      const next = { ...stored, minutes_used: (stored.minutes_used ?? 0) + 1 }
      storeUser(next)
      setCurrentUser(next)
    }, 60_000)
    return () => clearInterval(timer)
  }, [])

  const value = useMemo<LocalUserValue>(() => {
    const answer = async () => ({ email: placeholder.email })
    return {
      currentUser,
      loading: false,
      signup: answer,
      login: answer,
      logout: () => {
        const next = { email: placeholder.email, minutes_used: 0 }
        storeUser(next)
        setCurrentUser(next)
      },
    }
  }, [currentUser])

  return <LocalUserContext.Provider value={value}>{children}</LocalUserContext.Provider>
}
