import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { comboOfEvent } from './keyCombo.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { pushLayer, removeLayer } from '@/ui/dialogs/dialogLayers.ts'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { comboParts } from './keyCaps.ts'
import styles from './KeyComboRecorder.module.css'
import type { KeyCombo } from '../settings.ts'

export const needsModifier = 'Hold Ctrl or Alt with the key.'

/** Keys that only go with others, and what a keyboard layout or an input method sends in between. */
const unfinishedKeys = [
  'Control',
  'Shift',
  'Alt',
  'AltGraph',
  'Meta',
  'OS',
  'Dead',
  'Process',
  'Unidentified',
]

type KeyComboRecorderProps = {
  readonly combo: KeyCombo
  /** Answers why it refuses the combination, or nothing to take it. Listening does not go on for a late answer. */
  readonly onRecord: (combo: KeyCombo) => string | undefined | Promise<string | undefined>
  readonly label: string
  /** In place of those of the settings page. `listening` says how to cancel: no button does then. */
  readonly words?: { readonly tooltip: string; readonly listening: string; readonly needsModifier: string }
}

export function KeyComboRecorder({ combo, onRecord, label, words }: KeyComboRecorderProps) {
  const [isListening, setIsListening] = useState(false)
  const [message, setMessage] = useState('')
  const frame = useRef<HTMLSpanElement>(null)

  const listen = (on: boolean) => {
    setIsListening(on)
    setMessage('')
  }

  const take = useEffectEvent((event: KeyboardEvent) => {
    if (event.repeat || unfinishedKeys.includes(event.key)) return
    if (event.key === 'Escape' && !event.ctrlKey && !event.altKey) return listen(false)
    if (!event.ctrlKey && !event.altKey && !event.metaKey)
      return setMessage(words?.needsModifier ?? needsModifier)
    const refusal = onRecord(comboOfEvent(event))
    if (typeof refusal === 'string') return setMessage(refusal)
    listen(false)
    void refusal?.then((late) => setMessage(late ?? ''))
  })
  const leave = useEffectEvent((event: PointerEvent) => {
    if (!frame.current?.contains(event.target as Node)) listen(false)
  })

  useEffect(() => {
    if (!isListening) return undefined
    // Listeners that were there first hear the key all the same; the layer tells them that it is not theirs.
    const layer = pushLayer()
    const onKeyDown = (event: KeyboardEvent) => {
      event.preventDefault()
      event.stopImmediatePropagation()
      take(event)
    }
    const onPointerDown = (event: PointerEvent) => leave(event)
    window.addEventListener('keydown', onKeyDown, true)
    window.addEventListener('pointerdown', onPointerDown, true)
    return () => {
      window.removeEventListener('keydown', onKeyDown, true)
      window.removeEventListener('pointerdown', onPointerDown, true)
      removeLayer(layer)
    }
  }, [isListening])

  const keys = comboParts(combo)
  const face = isListening ? (words?.listening ?? 'Press the new keys…') : keys.join(' + ')

  return (
    <span ref={frame} className={styles.recorder}>
      <span className={`inline ${styles.line}`}>
        {isListening && !words && (
          <Button size="sm" variant="quiet" onClick={() => listen(false)}>
            Cancel
          </Button>
        )}
        <button
          type="button"
          className={`pressable ${styles.face}`}
          title={words?.tooltip}
          aria-description={face}
          data-listening={isListening || undefined}
          onClick={() => listen(true)}
        >
          <span className="visually-hidden">{`${label}: change shortcut`}</span>
          <span aria-hidden>{isListening ? face : <Kbd keys={keys} />}</span>
        </button>
      </span>
      {message && (
        <span role="alert" className={styles.message}>
          {message}
        </span>
      )}
    </span>
  )
}
