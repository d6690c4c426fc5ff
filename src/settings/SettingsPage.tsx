/*
 * Draws only the shared ComingLater screen, under the id settings.
 */
import { ComingLater } from '@/frame/ComingLater.tsx'

export function SettingsPage() {
  return <ComingLater id="settings" />
}
