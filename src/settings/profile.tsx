import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  type ReactNode,
} from 'react'
import { isRecord, syncedStore } from '@/platform/index.ts'
import { isLargePhoto, shrinkPhoto } from './shrinkPhoto.ts'

export type Profile = {
  readonly name: string
  readonly bio: string
  /** An image as a data URL, or "mascot:" and the id of a mascot. */
  readonly photo: string | null
  readonly color: string
  readonly mission: string
  readonly values: readonly string[]
}

export const defaultProfile: Profile = {
  name: '',
  bio: '',
  photo: null,
  color: 'blue',
  mission: '',
  values: [],
}

export type ProfileValue = {
  readonly profile: Profile
  readonly updateProfile: (change: Partial<Profile>) => void
}

const ProfileContext = createContext<ProfileValue | null>(null)

export function useProfile(): ProfileValue {
  const value = useContext(ProfileContext)
  if (!value) throw new Error('useProfile needs a ProfileProvider around it')
  return value
}

const profileKey = 'user-profile'

export function readProfile(): Profile {
  const stored = syncedStore.get(profileKey)
  return isRecord(stored) ? { ...defaultProfile, ...stored } : defaultProfile
}

export function ProfileProvider({ children }: { readonly children: ReactNode }) {
  const [profile, setProfile] = useState(readProfile)
  // Two updates from one draw must both count, and a shrunk photo must meet the profile of that moment.
  const current = useRef(profile)

  const show = useCallback((next: Profile) => {
    current.current = next
    setProfile(next)
  }, [])

  const updateProfile = useCallback(
    (change: Partial<Profile>) => {
      const next = { ...current.current, ...change }
      show(next)
      const { photo } = next
      if (!isLargePhoto(photo)) {
        syncedStore.set(profileKey, next)
        return
      }
      void shrinkPhoto(photo).then((small) => {
        if (current.current.photo !== photo) return
        const shrunk = { ...current.current, photo: small }
        show(shrunk)
        syncedStore.set(profileKey, shrunk)
      })
    },
    [show],
  )

  useEffect(() => {
    if (isLargePhoto(current.current.photo)) updateProfile({})
    return syncedStore.subscribe(profileKey, ({ remote }) => remote && show(readProfile()))
  }, [show, updateProfile])

  const value = useMemo(() => ({ profile, updateProfile }), [profile, updateProfile])
  return <ProfileContext.Provider value={value}>{children}</ProfileContext.Provider>
}
