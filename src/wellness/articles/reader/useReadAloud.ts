/*
 * Connects one article to a reader that speaks it, and gives the component the reader, its current
 * state and whether reading aloud can be offered. Clips are wanted when the voice setting is not
 * `system` and the article has narration; otherwise it depends on the system's voices.
 */
import { useEffect, useMemo, useState } from 'react'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'
import { articleBlocks, type Article } from '../article.ts'
import { hasNarration } from './narrationPlayer.ts'
import { createReadAloud, idle, type Reading } from './readAloud.ts'
import { watchVoices } from './speech.ts'

export function useReadAloud({ id, content }: Pick<Article, 'id' | 'content'>) {
  const usesClips = useSettings().settings.wellness.voice !== 'system' && hasNarration(id)
  const wantsClips = useLatest(usesClips)
  const [reading, setReading] = useState<Reading>(idle)
  const [hasVoices, setHasVoices] = useState(false)
  // A new id or content builds a new reader. A changed voice setting does not, because the reader
  // asks for it through `wantsClips.current`.
  const reader = useMemo(
    () =>
      createReadAloud({
        articleId: id,
        blocks: articleBlocks(content),
        wantsClips: () => wantsClips.current,
        onChange: setReading,
      }),
    [id, content, wantsClips],
  )
  // The cleanup runs when the reader is replaced as well as on unmount, so the old article does
  // not go on sounding under the new one.
  useEffect(() => () => reader.stop(), [reader])
  // `watchVoices` reports at once and returns its own unsubscribe function, which serves as the
  // cleanup. Browsers may load voices late, so a first `false` can turn to `true`.
  useEffect(() => watchVoices(setHasVoices), [])
  return { reader, reading, isAvailable: usesClips || hasVoices }
}
