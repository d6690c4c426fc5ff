import { useEffectEvent, useLayoutEffect, useState, type CSSProperties, type KeyboardEvent } from 'react'
import { keepCaret } from '@/notes/editor/leadIntoText.ts'
import { onAppHidden } from '@/platform/index.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Chip } from '@/ui/controls/Chip.tsx'
import { focusNextRadio } from '@/ui/controls/radioKeys.ts'
import { ChevronUp, Plus } from '@/ui/icons/icons.tsx'
import { whenLeft } from '@/ui/page/whenLeft.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'
import { feelings, moodScale, suggestedTags } from '../diaryWords.ts'
import { useDiaryKey } from '../lock/useDiaryKey.ts'
import { MoodFace } from '../MoodFace.tsx'
import styles from './MoodBar.module.css'

type Change = Partial<Pick<DiaryEntryView, 'mood_score' | 'emotions' | 'tags'>>
type MoodBarProps = {
  readonly mood: number | null
  readonly emotions: readonly string[]
  readonly tags: readonly string[]
  /** Used in other entries. */
  readonly customTags?: readonly string[]
  readonly onChange: (change: Change) => void
}

const few = 8
const toggled = (list: readonly string[], word: string): readonly string[] =>
  list.includes(word) ? list.filter((one) => one !== word) : [...list, word]
const once = (...words: readonly string[]): readonly string[] => [...new Set(words)]

function Mood({ mood, onChange }: Pick<MoodBarProps, 'mood' | 'onChange'>) {
  const chosen = moodScale.findIndex(({ score }) => score === mood)
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const next = focusNextRadio(event)
    if (next !== null) onChange({ mood_score: moodScale[next]!.score })
  }
  return (
    <div role="radiogroup" aria-label="Mood" className={`wrap ${styles.moods}`} onKeyDown={onKeyDown}>
      {moodScale.map(({ score, label, color }, index) => (
        <button
          key={score}
          type="button"
          role="radio"
          aria-checked={index === chosen}
          tabIndex={index === Math.max(0, chosen) ? 0 : -1}
          title={label}
          className={`row ${styles.mood}`}
          style={{ '--mood': color } as CSSProperties}
          onClick={() => onChange({ mood_score: score === mood ? null : score })}
        >
          <MoodFace score={score} size={24} isNamed />
          <span>{label}</span>
        </button>
      ))}
    </div>
  )
}

function Feelings({
  mood,
  emotions,
  onChange,
}: Pick<MoodBarProps, 'emotions' | 'onChange'> & { readonly mood: number }) {
  const [all, setAll] = useState(false)
  const [first, second] =
    mood >= 3 ? [feelings.pleasant, feelings.unpleasant] : [feelings.unpleasant, feelings.pleasant]
  const shown = once(...(all ? [...first, ...second] : first.slice(0, few)), ...emotions)
  return (
    <div className={styles.line}>
      <h3>Name the feeling</h3>
      <div className={`wrap ${styles.chips}`}>
        {shown.map((word) => (
          <Chip
            key={word}
            selected={emotions.includes(word)}
            onClick={() => onChange({ emotions: toggled(emotions, word) })}
          >
            {word}
          </Chip>
        ))}
        <button
          type="button"
          className={`hint ${styles.more}`}
          aria-expanded={all}
          onClick={() => setAll(!all)}
        >
          {all ? 'Fewer' : 'More feelings'}
        </button>
      </div>
    </div>
  )
}

function OwnTag({ tags, onChange }: Pick<MoodBarProps, 'tags' | 'onChange'>) {
  const [text, setText] = useState('')
  /** What the entry has of it since the window went. Whoever comes back types on. */
  const [half, setHalf] = useState('')
  const keep = () => {
    const tag = text.trim().toLowerCase()
    if (tag === half) return
    const others = tags.filter((one) => one !== half)
    setHalf(others.includes(tag) ? '' : tag)
    onChange({ tags: tag ? once(...others, tag) : others })
  }
  const add = () => {
    keep()
    setHalf('')
    setText('')
  }
  useDiaryKey(keep)
  const leave = useEffectEvent(keep)
  useLayoutEffect(() => {
    const stop = onAppHidden(() => leave())
    return () => {
      stop()
      // Before the diary hears that its page goes.
      leave()
    }
  }, [])
  return (
    <form
      className={styles.own}
      onSubmit={(event) => {
        event.preventDefault()
        add()
      }}
    >
      <input
        autoFocus
        autoComplete="off"
        value={text}
        maxLength={20}
        placeholder="own tag"
        aria-label="Add your own tag"
        onChange={(event) => setText(event.target.value)}
        onBlur={whenLeft(add)}
      />
      <IconButton type="submit" size="sm" icon={Plus} label="Add tag" />
    </form>
  )
}

function Tags({
  tags,
  customTags = [],
  startsWithAll,
  onChange,
}: Omit<MoodBarProps, 'mood' | 'emotions'> & { readonly startsWithAll: boolean }) {
  const [all, setAll] = useState(startsWithAll)
  const shown = all
    ? once(...suggestedTags, ...customTags, ...tags)
    : once(...suggestedTags.slice(0, few), ...tags)
  return (
    <div className={styles.line}>
      <h3>What shaped today?</h3>
      <div className={`wrap ${styles.chips}`}>
        {shown.map((tag) => (
          <Chip
            key={tag}
            selected={tags.includes(tag)}
            onClick={() => onChange({ tags: toggled(tags, tag) })}
          >
            #{tag}
          </Chip>
        ))}
        {all ? (
          <OwnTag tags={tags} onChange={onChange} />
        ) : (
          <button type="button" className={`hint ${styles.more}`} onClick={() => setAll(true)}>
            More tags
          </button>
        )}
      </div>
    </div>
  )
}

/** One line of faces and chosen words, which opens for more; choosing a mood opens it, too. */
export function MoodBar({ mood, emotions, tags, customTags, onChange }: MoodBarProps) {
  const [opened, setOpened] = useState<'no' | 'by a face' | 'some' | 'all tags'>('no')
  const words = [...emotions, ...tags.map((tag) => `#${tag}`)]
  const change = (next: Change) => {
    if (next.mood_score && opened === 'no') setOpened('by a face')
    onChange(next)
  }
  // The same in both looks: the focus stays on the face that was chosen.
  const faces = <Mood key="mood" mood={mood} onChange={change} />
  if (opened === 'no')
    return (
      <section className={`row ${styles.closed}`} onMouseDown={keepCaret}>
        <div>{faces}</div>
        <button
          type="button"
          className={`hint ${styles.more}`}
          aria-expanded={false}
          onClick={() => setOpened(words.length > 0 || mood ? 'some' : 'all tags')}
        >
          {words.length > 0 ? words.join(' · ') : mood ? 'Name the feeling' : 'More tags'}
        </button>
      </section>
    )
  return (
    <section className={styles.bar} onMouseDown={keepCaret}>
      {/* Names would move another face under the hand that has just chosen one. */}
      <div className={opened === 'by a face' ? styles.closed : styles.line}>
        {opened !== 'by a face' && <h3>How was it?</h3>}
        {faces}
      </div>
      {mood && <Feelings mood={mood} emotions={emotions} onChange={onChange} />}
      <Tags
        tags={tags}
        startsWithAll={opened === 'all tags'}
        {...(customTags && { customTags })}
        onChange={onChange}
      />
      <IconButton
        size="sm"
        icon={ChevronUp}
        label="Show less"
        className={styles.close}
        onClick={() => setOpened('no')}
      />
    </section>
  )
}
