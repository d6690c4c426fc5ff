import { useEffect } from 'react'
import { isRecord, notifyUser, readStoredJson, writeStored } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { eveningOf, minutesSinceBedtime, windDownState, type WindDownSettings } from './windDown.ts'
import './windDown.css'

const checkMs = 30_000
/** Opened later than this after bedtime, the application says nothing more. */
const goodNightMinutes = 30

export function sendNotices(settings: WindDownSettings, now: Date): void {
  /** Which of the two notices this evening has had. */
  const key = `wellness_winddown_sent_${eveningOf(settings, now)}`
  const stored = readStoredJson(key)
  const sent = isRecord(stored) ? stored : {}
  const state = windDownState(settings, now)
  if (state === 'winding' && !sent.start) {
    notifyUser({
      title: 'Time to wind down',
      body: 'Plan tomorrow, write a few lines, breathe. The app goes quiet now.',
      route: '/wellness?winddown=1',
    })
    writeStored(key, JSON.stringify({ ...sent, start: true }))
  }
  if (state === 'bedtime' && !sent.bed && minutesSinceBedtime(settings.bedtime, now) < goodNightMinutes) {
    notifyUser({
      title: 'Time to put the screen away',
      body: 'Good night. Everything will still be here tomorrow.',
    })
    writeStored(key, JSON.stringify({ start: true, bed: true }))
  }
}

/** Turns the whole window warm and quiet before bedtime: whatever must be silent then reads `data-winddown`. */
export function useWindDown(): void {
  const { enabled, bedtime, leadMin } = useSettings().settings.wellness.windDown
  useEffect(() => {
    const settings = { enabled, bedtime, leadMin }
    const check = () => {
      const now = new Date()
      const page = document.documentElement
      if (windDownState(settings, now) === 'off') delete page.dataset.winddown
      else page.dataset.winddown = 'on'
      sendNotices(settings, now)
    }
    check()
    const timer = setInterval(check, checkMs)
    return () => clearInterval(timer)
  }, [enabled, bedtime, leadMin])
}
