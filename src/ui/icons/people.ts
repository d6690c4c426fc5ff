/*
 * Builds the icons for persons, faces, the body and messages. The variants of a person, heart or
 * handset start from one shared outline and add strokes, and the three mood faces share the ring
 * and the eye positions. The constants have to stand above their first use, since createIcon is
 * called while the module loads.
 */
import { createIcon } from './createIcon.tsx'
import { ring, slash } from './shapes.ts'
import type { Primitive } from './createIcon.tsx'

export const User = createIcon('User', [[12, 7.5, 4], 'M4.5 20.5c.6-3.6 3.6-5.5 7.5-5.5s6.9 1.9 7.5 5.5'])
const userAside = 'M3 20c.5-3.4 3-5.25 6.25-5.25S15 16.6 15.5 20'
/**
 * Left of the centre and smaller than the head in User, which keeps the right side free for the
 * plus, the minus or a second person.
 */
const headAside: Primitive = [9.25, 7.75, 3.75]
export const Users = createIcon('Users', [
  headAside,
  userAside,
  'M15.5 4.3a3.75 3.75 0 0 1 0 6.9M18 15c1.8.8 2.8 2.5 3 5',
])
export const UserPlus = createIcon('UserPlus', [headAside, userAside, 'M18.5 8v5M16 10.5h5'])
export const UserMinus = createIcon('UserMinus', [headAside, userAside, 'M16 10.5h5'])
export const Baby = createIcon('Baby', [
  ring,
  'M12 3c1.8.6 2.4 2.2 1.2 3.4-.8.7-1.9.3-1.9-.6M9 15a4 4 0 0 0 6 0',
  [8.75, 11.25],
  [15.25, 11.25],
])
export const Hand = createIcon('Hand', [
  'M8.45 14V6a1.5 1.5 0 0 1 3 0M11.45 11V4.5a1.5 1.5 0 0 1 3 0V11M14.45 6a1.5 1.5 0 0 1 3 0v5.5M17.45 8.5a1.5 1.5 0 0 1 3 0V14a7 7 0 0 1-7 7h-1a7 7 0 0 1-5.6-2.8l-3-4a1.6 1.6 0 0 1 2.4-2.1L8.45 14',
])
/**
 * After A, seven further numbers without a letter are another arc: the first ends in the notch at
 * (12, 6.5), the second at (20.75, 9).
 */
const heart =
  'M12 20.5C6.5 16.5 3.25 13 3.25 9A4.75 4.75 0 0 1 12 6.5 4.75 4.75 0 0 1 20.75 9c0 4-3.25 7.5-8.75 11.5z'
export const Heart = createIcon('Heart', [heart])
export const HeartPulse = createIcon('HeartPulse', [heart, 'M7 12h2.5L11 9.25l2.5 4.5L15 12h2'])
export const Brain = createIcon('Brain', [
  'M12 6.2a2.75 2.75 0 0 0-5.4-.6A3.25 3.25 0 0 0 4.3 10.45 3.5 3.5 0 0 0 5 16.05a3.4 3.4 0 0 0 3.6 4.3A3 3 0 0 0 12 18.7M12 6.2a2.75 2.75 0 0 1 5.4-.6A3.25 3.25 0 0 1 19.7 10.45 3.5 3.5 0 0 1 19 16.05a3.4 3.4 0 0 1-3.6 4.3A3 3 0 0 1 12 18.7M12 6.2v12.5M8 9.95c0 1.5 1 2.5 2 2.5M16 9.95c0 1.5-1 2.5-2 2.5',
])
export const Smile = createIcon('Smile', [ring, 'M8.25 14.25a4.75 4.75 0 0 0 7.5 0', [9, 9.75], [15, 9.75]])
export const Meh = createIcon('Meh', [ring, 'M8.5 15h7', [9, 9.75], [15, 9.75]])
/**
 * The mouth runs left to right as in Smile, but sweep flag 1 takes the arc over the top; flag 0
 * would make it a smile again.
 */
export const Frown = createIcon('Frown', [ring, 'M8.25 16a4.75 4.75 0 0 1 7.5 0', [9, 9.75], [15, 9.75]])
/**
 * The second foot repeats the first, shifted 8 right and 3 down.
 */
export const Footprints = createIcon('Footprints', [
  'M8 3.5c2 0 3 1.8 3 4.3 0 1.7-.6 2.6-.8 4.2H5.8C5.6 10.4 5 9.5 5 7.8c0-2.5 1-4.3 3-4.3zM6 15.25c.2 2.4 3.8 2.4 4 0M16 6.5c2 0 3 1.8 3 4.3 0 1.7-.6 2.6-.8 4.2h-4.4c-.2-1.6-.8-2.5-.8-4.2 0-2.5 1-4.3 3-4.3zM14 18.25c.2 2.4 3.8 2.4 4 0',
])

export const Mail = createIcon('Mail', [[3, 5, 18, 14, 3], 'M4 7.5l6.4 4.9a2.6 2.6 0 0 0 3.2 0L20 7.5'])
const handset =
  'M15.8 4H18a2 2 0 0 1 2 2.2C19.4 13.6 13.6 19.4 6.2 20A2 2 0 0 1 4 18v-2.2a2 2 0 0 1 1.4-1.9l2.5-.8a2 2 0 0 1 2 .5l.8.8a9 9 0 0 0 3.7-3.7l-.8-.8a2 2 0 0 1-.5-2l.8-2.5A2 2 0 0 1 15.8 4z'
export const Phone = createIcon('Phone', [handset])
export const PhoneOff = createIcon('PhoneOff', [handset, slash])
export const Send = createIcon('Send', [
  'M20.5 3.5L3.8 9.2a.7.7 0 0 0 0 1.3l6.7 3 3 6.7a.7.7 0 0 0 1.3 0zM20.5 3.5l-10 10',
])
export const MessageCircle = createIcon('MessageCircle', [
  'M7.9 19.2a8.6 8.6 0 1 0-3.1-3.1l-.9 3.2a.7.7 0 0 0 .85.85z',
])
