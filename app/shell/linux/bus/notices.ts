/*
 * Sends notices to the desktop's notification service and leads a click back to the callback of
 * its notice. Both signals are subscribed to once, before the first notice goes out, and all later
 * notices share that subscription and the map of callbacks.
 */
import { Variant } from '@jellybrick/dbus-next'
import type { Notice } from '../../Shell.ts'
import { call, onSignal } from './sessionBus.ts'

const notices = {
  destination: 'org.freedesktop.Notifications',
  path: '/org/freedesktop/Notifications',
  interface: 'org.freedesktop.Notifications',
}

/** The text may hold what a user typed; the notice service reads markup. */
const plain = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')

/**
 * Keyed by the id that Notify answers; an entry goes when the service reports its notice closed.
 */
const clicks = new Map<number, () => void>()
let listening: Promise<unknown> | undefined

const listen = () =>
  Promise.all([
    onSignal<[number, string]>(notices.interface, 'ActionInvoked', (_path, id) => clicks.get(id)?.()),
    onSignal<[number]>(notices.interface, 'NotificationClosed', (_path, id) => clicks.delete(id)),
  ])

export async function showNotice({ title, body }: Notice, icon: string, onClick: () => void): Promise<void> {
  await (listening ??= listen())
  const [id] = await call<[number]>(
    notices,
    'Notify',
    'susssasa{sv}i',
    'Pellmora',
    0,
    icon,
    title,
    plain(body),
    ['default', 'Open'],
    { 'sound-name': new Variant('s', 'message-new-instant') },
    -1,
  )
  clicks.set(id, onClick)
}
