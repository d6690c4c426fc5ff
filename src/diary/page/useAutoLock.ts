import { useEffect } from 'react'
import { onAppHidden } from '@/platform/index.ts'
import { diaryStore } from '../store/diaryStore.ts'
import type { DiaryVault } from '../vaultRowService.ts'

const signs = ['pointerdown', 'keydown', 'mousemove', 'wheel'] as const
const checkMs = 10_000
const usualMinutes = 5

/** Locks an open, protected diary after quiet minutes; a window out of sight also saves what is being written. */
export function useAutoLock(vault: DiaryVault | null | undefined, isOpen: boolean): void {
  useEffect(() => {
    const leave = () => void diaryStore.lockDiary()
    const onVisibility = () => document.hidden && leave()
    const stop = onAppHidden(leave)
    document.addEventListener('visibilitychange', onVisibility)
    return () => {
      stop()
      document.removeEventListener('visibilitychange', onVisibility)
    }
  }, [])

  useEffect(() => {
    if (!vault || !isOpen) return
    let active = Date.now()
    const stay = () => {
      active = Date.now()
    }
    const timer = setInterval(() => {
      if (Date.now() - active > (vault.auto_lock_min || usualMinutes) * 60_000) void diaryStore.lockDiary()
    }, checkMs)
    for (const sign of signs) window.addEventListener(sign, stay, { capture: true, passive: true })
    return () => {
      clearInterval(timer)
      for (const sign of signs) window.removeEventListener(sign, stay, { capture: true })
    }
  }, [vault, isOpen])
}
