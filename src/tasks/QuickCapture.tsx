import type { TaskCategory } from './categories.ts'

export type QuickCapture = {
  readonly title: string
  readonly due: Date | null
  /** Minutes; 0 for none. */
  readonly estimate: number
  readonly toFocus: boolean
}

export type QuickCaptureBarProps = {
  readonly categories: readonly TaskCategory[]
  /** The name of the category that the bar adds to. */
  readonly category: string
  readonly onCategoryChange: (name: string) => void
  /** True when the task was added. */
  readonly onSubmit: (capture: QuickCapture) => Promise<boolean>
  readonly onNewCategory: () => void
}

export function QuickCaptureBar(_props: QuickCaptureBarProps) {
  return null
}
