import { useNavigate } from 'react-router-dom'
import { dayKey } from '@/dates/dates.ts'
import { useHabits } from '@/habits/habitsStore.tsx'
import { storedValue, useStored } from '@/store/storedValue.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Article } from '../articles/article.ts'
import { getArticleExtras, type ArticleAction } from '../articles/articleExtras.ts'

/** Articles whose small step the user has taken. */
const triedValue = storedValue<readonly number[]>({
  key: 'wellness_tried',
  fallback: [],
  parse: (stored) =>
    Array.isArray(stored) ? stored.filter((id): id is number => typeof id === 'number') : undefined,
  follows: true,
  merge: (ours, theirs) => [...new Set([...theirs, ...ours])],
})

/** Turns what an article suggests into a habit or a task for today. */
export function useArticleAction(): {
  readonly tried: readonly number[]
  readonly take: (article: Article, action: ArticleAction) => Promise<void>
} {
  const createHabit = useHabits((habits) => habits.createHabit)
  const addTask = useTasks((tasks) => tasks.addTask)
  const toast = useToast()
  const navigate = useNavigate()
  const [tried, setTried] = useStored(triedValue)

  async function take({ id, title }: Article, action: ArticleAction): Promise<void> {
    const isHabit = action.kind === 'habit'
    if (isHabit) {
      await createHabit({
        title: action.title,
        tiny_version: action.tiny || action.title,
        cue_type: 'after',
        cue: action.cue || null,
        schedule_type: 'daily',
        time_of_day: 'anytime',
        emoji: getArticleExtras(id).emoji,
        color: 'teal',
      })
    } else {
      await addTask({
        title: action.title,
        category: 'Inbox',
        priority: 1,
        estimated_minutes: 15,
        focus_date: dayKey(),
        description: `From the article "${title}".`,
      })
    }
    toast?.showToast(isHabit ? `New habit: ${action.title}` : "Added to Today's Focus", 'success', {
      action: { label: 'Open', onClick: () => void navigate(isHabit ? '/habits' : '/tasks') },
    })
    setTried((ids) => (ids.includes(id) ? ids : [...ids, id]))
  }
  return { tried, take }
}
