import { useEffect, useState } from 'react'
import { getMusicState, subscribeMusicState, type MusicState } from '@/sound/music.ts'

export function useMusicState(): MusicState {
  const [state, setState] = useState(getMusicState)
  useEffect(() => subscribeMusicState(setState), [])
  return state
}
