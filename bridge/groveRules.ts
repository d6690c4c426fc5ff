/** What the pages and the main process both need to know of Grove. No state, no platform. */
import { soundText } from './soundText.ts'

/** Without I, L, O and U: nobody misreads a code, and none spells a word. */
export const ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ'
export const CODE_LENGTH = 8
const CODE_PREFIX = 'PEL'

const isText = (value: unknown): value is string => typeof value === 'string'

/** Does not normalise: only the eight bare characters are a code. */
export const isValidCode = (value: unknown): value is string =>
  isText(value) &&
  value.length === CODE_LENGTH &&
  [...value].every((character) => ALPHABET.includes(character))

/** The eight bare characters of a code in whatever form somebody typed it, or null. */
export function normalizeCode(input: unknown): string | null {
  const typed = String(input ?? '')
    .toUpperCase()
    .replace(/[^0-9A-Z]/g, '')
  const bare =
    typed.length === CODE_PREFIX.length + CODE_LENGTH && typed.startsWith(CODE_PREFIX)
      ? typed.slice(CODE_PREFIX.length)
      : typed
  const code = bare.replace(/O/g, '0').replace(/[IL]/g, '1')
  return isValidCode(code) ? code : null
}

/** The form in which people read a code to each other; empty without one. */
export function formatCode(input: unknown): string {
  const code = normalizeCode(input)
  return code ? `${CODE_PREFIX}-${code.slice(0, 4)}-${code.slice(4)}` : ''
}

export const LEAF_WORDS = ['nice', 'keep_going', 'proud', 'with_you'] as const
export type LeafWord = (typeof LEAF_WORDS)[number]
/** What a leaf is about. */
export const LEAF_KINDS = ['checkin', 'step', 'milestone', 'goal', 'streak', 'profile'] as const
export type LeafKind = (typeof LEAF_KINDS)[number]

export type ItemKind = 'habit' | 'goal'
/** People in one item, the owner and the invited ones included. */
export const BUDDY_CAP = 4
export const GOAL_CAP = 8
export const capOf = (kind: unknown): number => (kind === 'goal' ? GOAL_CAP : BUDDY_CAP)

export const NAME_LENGTH = 40
export const ABOUT_LENGTH = 140
/** Of a shared goal or habit. */
export const TITLE_LENGTH = 200
/** Characters of a picture avatar, the whole data text. */
export const AVATAR_IMAGE_LENGTH = 60_000

/** Pixels. The largest face is drawn at 72. */
const AVATAR_SIDE = 512

const PICTURE = 'data:image/webp;base64,'

/**
 * Forty letters can claim 16383 x 16383 pixels, for which a page makes room before it draws. So the size is read from the
 * first bytes, and anything that is not WebP is refused: browsers draw a picture by its bytes, whatever it is called.
 */
function isFace(picture: string): boolean {
  if (!/^[a-z0-9+/]{40,}={0,2}$/i.test(picture)) return false
  const head = atob(picture.slice(0, 40))
  /** The lowest byte comes first. */
  const number = (at: number, bytes: number): number =>
    bytes === 0 ? 0 : head.charCodeAt(at) + 256 * number(at + 1, bytes - 1)
  const sidesOf: Readonly<Record<string, () => readonly number[]>> = {
    'VP8 ': () => [number(26, 2) % 2 ** 14, number(28, 2) % 2 ** 14],
    VP8L: () => [(number(21, 4) % 2 ** 14) + 1, (Math.floor(number(21, 4) / 2 ** 14) % 2 ** 14) + 1],
    VP8X: () => [number(24, 3) + 1, number(27, 3) + 1],
  }
  const sides = sidesOf[head.slice(12, 16)]?.()
  return (
    head.startsWith('RIFF') &&
    head.slice(8, 12) === 'WEBP' &&
    sides !== undefined &&
    sides.every((side) => side <= AVATAR_SIDE)
  )
}

/** Also keeps out what friends might send instead of a picture, such as an address that would tell who looks at it. */
export const validAvatar = (value: unknown): value is string | null =>
  value === null ||
  value === undefined ||
  (isText(value) &&
    (/^mascot:[a-z0-9-]{1,24}$/.test(value) ||
      /^initials:[a-z]{1,12}$/i.test(value) ||
      (value.startsWith(PICTURE) &&
        value.length <= AVATAR_IMAGE_LENGTH &&
        isFace(value.slice(PICTURE.length)))))

/** Every text of a person passes here: one that the cloud refuses would fail each cycle anew. */
export const cutText = (text: string, length: number): string => soundText(text.slice(0, length))

/**
 * Names and titles of others stand in the application's sentences, where an unseen sign of direction would turn round the
 * words behind it.
 */
export const cleanLine = (value: unknown, length: number): string =>
  cutText(
    String(value ?? '')
      .replace(/\p{Bidi_Control}/gu, '')
      .trim(),
    length,
  )

export const cleanName = (value: unknown): string => cleanLine(value, NAME_LENGTH)

/** Whether a time lies in the present week, which begins on Monday. `now` is in milliseconds. */
export function isThisWeek(time: string | number, now: number): boolean {
  const today = new Date(now)
  const monday = new Date(today.getFullYear(), today.getMonth(), today.getDate() - ((today.getDay() + 6) % 7))
  return new Date(time) >= monday
}

type OfWeek = {
  readonly showUpWeek?: unknown
  readonly focusWeekMinutes?: unknown
  readonly habitsWeek?: unknown
}

/** What a snapshot of that time still says: nothing of a week that is over. */
export function lastingOf<Data extends OfWeek>(
  snapshot: Data,
  at: string | number,
  now: number,
): Data | Omit<Data, keyof OfWeek> {
  if (isThisWeek(at, now)) return snapshot
  const { showUpWeek: _week, focusWeekMinutes: _focus, habitsWeek: _habits, ...lasting } = snapshot
  return lasting
}

export const checkinKinds = ['done', 'more', 'rest'] as const
export type CheckinKind = (typeof checkinKinds)[number]
export const isCheckinKind = (value: unknown): value is CheckinKind =>
  checkinKinds.some((kind) => kind === value)
/** A day key (yyyy-MM-dd) to the check-in of that day. */
export type CheckinDays = Readonly<Record<string, CheckinKind>>

/** All that ever leaves this PC of a habit's log. */
export function checkinKind(logKind: unknown): CheckinKind {
  if (logKind === 'more') return 'more'
  return logKind === 'skip' ? 'rest' : 'done'
}

export const showedUp = (kind: CheckinKind | undefined): boolean => kind === 'done' || kind === 'more'

type Decisions = { readonly enabled?: unknown; readonly visibility?: unknown }

/**
 * Of the settings of Grove, what its person has decided about others: whether they see anything, and what. That is no
 * preference, so it stays, whatever is reset or restored.
 */
export const decisionsOf = <Grove extends Decisions>({
  enabled,
  visibility,
}: Grove): Pick<Grove, keyof Decisions> => ({ enabled, visibility })
