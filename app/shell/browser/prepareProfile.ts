import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { isDeepStrictEqual } from 'node:util'

type Preferences = { readonly [name: string]: unknown }

/** What the browser has written there itself, if it can be read. */
function readPreferences(path: string): Preferences {
  try {
    return JSON.parse(readFileSync(path, 'utf8')) as Preferences
  } catch {
    return {}
  }
}

const withOurs = (known: Preferences): Preferences => ({
  ...known,
  // The window manager draws the frames, so a window can also go without one.
  browser: { ...(known.browser as Preferences), custom_chrome_frame: false },
  // It would offer to keep the diary's PIN, which anyone who has the files could then read.
  credentials_enable_service: false,
  profile: { ...(known.profile as Preferences), password_manager_enabled: false },
  autofill: { ...(known.autofill as Preferences), profile_enabled: false, credit_card_enabled: false },
  // The menu of a right click would offer to search the web for a diary's words, to print them and to link to them.
  default_search_provider: {
    ...(known.default_search_provider as Preferences),
    context_menu_access_allowed: false,
  },
  printing: { ...(known.printing as Preferences), enabled: false },
  scroll_to_text_fragment_enabled: false,
})

const passwords = [
  'Login Data',
  'Login Data-journal',
  'Login Data For Account',
  'Login Data For Account-journal',
]
/** What stood in the fields of earlier pages. No window is ever restored from them. */
const sessions = ['Sessions', 'Sessions_Encrypted']

/** Before each start of the browser: it keeps nothing of what a person types. */
export function prepareProfile(profile: string): void {
  const folder = join(profile, 'Default')
  const path = join(folder, 'Preferences')
  mkdirSync(folder, { recursive: true })
  const known = readPreferences(path)
  const kept = known.credentials_enable_service === false ? sessions : [...sessions, ...passwords]
  for (const name of kept) rmSync(join(folder, name), { recursive: true, force: true, maxRetries: 3 })
  // On Windows reports of crashes lie in the profile.
  rmSync(join(profile, 'Crashpad', 'reports'), { recursive: true, force: true, maxRetries: 3 })
  const wanted = withOurs(known)
  if (isDeepStrictEqual(known, wanted)) return
  try {
    writeFileSync(path, JSON.stringify(wanted))
  } catch (error) {
    // A full disk, which only a window can say. It takes no passwords either, and the next start removes any.
    console.error("The browser's preferences could not be written:", error)
  }
}
