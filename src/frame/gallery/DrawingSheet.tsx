import { useState } from 'react'
import { stickerGroups } from '@/diary/stickers/stickerGroups.ts'
import { StickerPicture } from '@/diary/stickers/StickerPicture.tsx'
import { GoalCoverPicker } from '@/goals/covers/picker/GoalCoverPicker.tsx'
import { GoalCover } from '@/goals/covers/GoalCover.tsx'
import { GoalCoverArt } from '@/goals/covers/GoalCoverArt.tsx'
import { goalCoverPresets, type CoveredGoal } from '@/goals/covers/coverPresets.ts'
import { HabitGlyph } from '@/habits/HabitGlyph.tsx'
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { EmblemSheet } from '@/rewards/emblems/EmblemSheet.tsx'
import { Section } from '@/ui/controls/Card.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { mascotAvatars } from '@/ui/mascots/mascots.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { PracticeCover } from '@/wellness/practices/practiceArt.tsx'
import { wellnessPractices } from '@/wellness/practices/practices.ts'
import styles from './DrawingSheet.module.css'

const covers = (shape: string | undefined) => (
  <ul className={shape}>
    {goalCoverPresets.map(({ id, label }) => (
      <li key={id}>
        <div>
          <GoalCoverArt id={id} />
        </div>
        {shape !== styles.tiny && label}
      </li>
    ))}
  </ul>
)

function OwnCover() {
  const [goal, setGoal] = useState<CoveredGoal>({ id: 'abc', cover: null })
  const [isOpen, setIsOpen] = useState(false)
  return (
    <div className={styles.banners}>
      <div>
        <GoalCover goal={goal} />
      </div>
      <Button onClick={() => setIsOpen(true)}>Change cover</Button>
      <GoalCoverPicker
        isOpen={isOpen}
        goal={goal}
        onClose={() => setIsOpen(false)}
        onSave={(cover, cover_pos) => setGoal({ ...goal, cover, cover_pos })}
      />
    </div>
  )
}

/** Every drawing of the application side by side: the place to see which one falls out of the family. */
export const DrawingSheet = () => (
  <main className={`column ${styles.sheet}`}>
    <EmblemSheet />
    <Section title="Mascots">
      {[96, 52, 28, 24].map((size) => (
        <div key={size} className={styles.mascots}>
          {mascotAvatars.map(({ id, picture }) => (
            <span key={id} style={{ width: size, height: size }}>
              {picture}
            </span>
          ))}
        </div>
      ))}
    </Section>
    <Section title="Goal covers">
      {covers(styles.banners)}
      {covers(styles.cards)}
      {covers(styles.tiny)}
      <ToastProvider>
        <OwnCover />
      </ToastProvider>
    </Section>
    <Section title="Calm practices">
      <ul className={styles.cards}>
        {Object.values(wellnessPractices).map(({ id, title, color }) => (
          <li key={id} data-hue={color}>
            <div>
              <PracticeCover id={id} />
            </div>
            {title}
          </li>
        ))}
      </ul>
    </Section>
    <Section title="Diary stickers">
      {[72, 24].map((size) => (
        <div key={size} className={styles.stickers} style={{ gridTemplateColumns: `repeat(16, ${size}px)` }}>
          {stickerGroups.flatMap(({ items }) =>
            items.map(({ id }) => <StickerPicture key={id} kind="art" value={id} />),
          )}
        </div>
      ))}
    </Section>
    <Section title="Sprouts and habit glyphs">
      <div className={styles.row}>
        {[16, 24, 48].flatMap((size) =>
          [0, 0.5, 1].map((progress) => (
            <SproutIcon key={`${size} ${progress}`} size={size} progress={progress} />
          )),
        )}
        {['🌱', '📚', '🧘', '💧', '🏃'].map((emoji) => (
          <HabitGlyph key={emoji} emoji={emoji} size={24} />
        ))}
      </div>
    </Section>
  </main>
)
