import { GoalCoverArt } from '@/goals/covers/GoalCoverArt.tsx'
import { goalCoverPresets } from '@/goals/covers/coverPresets.ts'
import { HabitGlyph } from '@/habits/HabitGlyph.tsx'
import { SproutIcon } from '@/habits/SproutIcon.tsx'
import { Section } from '@/ui/controls/Card.tsx'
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

/** Every drawing of the application side by side: the place to see which one falls out of the family. */
export const DrawingSheet = () => (
  <main className={styles.sheet}>
    <Section title="Goal covers">
      {covers(styles.banners)}
      {covers(styles.cards)}
      {covers(styles.tiny)}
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
