import type { SessionType } from './timerTypes.ts'

export type SessionEndViewProps =
  | { readonly variant?: 'inline' }
  | { readonly variant: 'overlay'; readonly onFold: () => void }
  | {
      readonly variant: 'mini'
      readonly minutes: number
      readonly type?: SessionType
      readonly interrupted?: boolean
      readonly onBreak?: () => void
      readonly onFocus?: () => void
      readonly onOpen: () => void
    }

export function SessionEndView(_props: SessionEndViewProps) {
  return null
}
