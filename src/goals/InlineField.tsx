import { useRef, useState, type InputHTMLAttributes } from 'react'

type InlineFieldProps = Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange'> & {
  readonly value: string
  /** Called once: with the text on Enter or when the field is left, with null on Escape. */
  readonly onDone: (text: string | null) => void
}

/** A field that stands for a moment in the place of the words it changes. */
export function InlineField({ value, onDone, ...rest }: InlineFieldProps) {
  const [text, setText] = useState(value)
  // Going away takes the focus from the field, which must not answer a second time.
  const isDone = useRef(false)
  const finish = (answer: string | null) => {
    if (isDone.current) return
    isDone.current = true
    onDone(answer)
  }
  return (
    <input
      type="text"
      autoFocus
      autoComplete="off"
      {...rest}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onBlur={() => finish(text)}
      onKeyDown={(event) => {
        if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
        event.preventDefault()
        event.stopPropagation()
        finish(event.key === 'Enter' ? text : null)
      }}
    />
  )
}
