import { useState } from 'react'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { Tooltip } from '@/ui/controls/Tooltip.tsx'
import { Pause, Play, Square, Volume2 } from '@/ui/icons/icons.tsx'
import type { ReadAloud, Reading } from './readAloud.ts'
import styles from './ArticleReader.module.css'

const speeds = [
  { value: 0.85, label: 'Slow' },
  { value: 1, label: 'Normal' },
  { value: 1.2, label: 'Fast' },
]

export function ReadAloudControls({
  reader,
  reading,
  isAvailable,
}: {
  readonly reader: ReadAloud
  readonly reading: Reading
  readonly isAvailable: boolean
}) {
  const [speed, setSpeed] = useState(1)
  if (!isAvailable)
    return (
      <Tooltip label="No voice available">
        <span className="hint">Read aloud unavailable</span>
      </Tooltip>
    )

  const isOpen = reading.block !== null
  const isSounding = isOpen && !reading.paused
  return (
    <div role="group" aria-label="Read aloud" className={`row ${styles.aloud}`}>
      <Volume2 size={18} />
      {/* One button in three roles keeps the focus while reading starts and pauses. */}
      <Button
        variant="quiet"
        className={styles.play}
        icon={isSounding ? Pause : Play}
        aria-label={isSounding ? 'Pause reading' : undefined}
        onClick={isSounding ? reader.pause : reading.paused ? reader.resume : reader.start}
      >
        {isSounding ? 'Pause' : reading.paused ? 'Resume' : 'Read aloud'}
      </Button>
      {isOpen && <IconButton label="Stop reading" icon={Square} onClick={reader.stop} />}
      <Segmented
        label="Reading speed"
        size="sm"
        value={speed}
        options={speeds}
        onChange={(value) => {
          setSpeed(value)
          reader.setSpeed(value)
        }}
      />
    </div>
  )
}
