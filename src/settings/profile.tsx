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
import { isRecord } from '@/platform/index.ts'
import { shapedLike, text, textList } from '@/store/parsers.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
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

export function soundProfile(stored: unknown): Profile | undefined {
  if (!isRecord(stored)) return undefined
  const { photo, values } = stored
  return { ...shapedLike(defaultProfile, stored), photo: text(photo) ?? null, values: textList(values) ?? [] }
}

const profileValue = storedValue<Profile>({
  key: 'user-profile',
  fallback: defaultProfile,
  parse: soundProfile,
  follows: true,
})

/** The name that is given at the welcome. An account that has one keeps its own. */
export const offerName = (name: string): boolean =>
  profileValue.offer((profile) => ({ ...profile, name: profile.name || name }))

export function ProfileProvider({ children }: { readonly children: ReactNode }) {
  const [stored] = useStored(profileValue)
  /** Shown while it is made small enough to be kept. */
  const [largePhoto, setLargePhoto] = useState<string | null>(null)
  const newestPhoto = useRef<string | null>(null)

  const updateProfile = useCallback((change: Partial<Profile>) => {
    const { photo, ...others } = change
    const large = isLargePhoto(photo) ? photo : null
    if (photo !== undefined) {
      newestPhoto.current = large
      setLargePhoto(large)
    }
    profileValue.set((profile) => ({ ...profile, ...(large === null ? change : others) }))
    if (large === null) return
    void shrinkPhoto(large).then((small) => {
      if (newestPhoto.current !== large) return
      profileValue.set((profile) => ({ ...profile, photo: small }))
      setLargePhoto(null)
    })
  }, [])

  useEffect(() => {
    const { photo } = profileValue.get()
    if (!isLargePhoto(photo)) return
    void shrinkPhoto(photo).then((small) =>
      profileValue.set((profile) => (profile.photo === photo ? { ...profile, photo: small } : profile)),
    )
  }, [])

  const value = useMemo(
    () => ({ profile: largePhoto === null ? stored : { ...stored, photo: largePhoto }, updateProfile }),
    [stored, largePhoto, updateProfile],
  )
  return <ProfileContext.Provider value={value}>{children}</ProfileContext.Provider>
}
