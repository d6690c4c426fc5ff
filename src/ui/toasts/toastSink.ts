import type { ReactNode } from 'react'

export type ToastType = 'info' | 'success' | 'error'
export type ToastAction = { readonly label: string; readonly onClick: () => void }
export type ToastOptions = {
  readonly action?: ToastAction | null | undefined
  /** Milliseconds; 0 counts as not given. */
  readonly duration?: number | undefined
  /** Something that follows its like, and can be taken back where it stands as well: only the last has a toast. */
  readonly isOneOfMany?: boolean | undefined
  /** Takes the toast away early: its action has been done by other means. */
  readonly until?: AbortSignal | undefined
}
export type ShowToast = (message: ReactNode, type?: ToastType, options?: ToastOptions) => string

/** Ctrl+Z outside of a text presses the last button of this name. */
export const undoLabel = 'Undo'
/** Life of a toast without an action. */
export const defaultToastDuration = 3500
/** Life of a toast with an action: long enough to read, decide and reach the button. */
export const undoToastDuration = 6000

let sink: ShowToast | null = null

/** The mounted provider's `showToast`, for stores and plain functions that hold no context. */
export const toastSink = (): ShowToast | null => sink

export function setToastSink(show: ShowToast | null | undefined): void {
  sink = typeof show === 'function' ? show : null
}

let errors = 0

/** How many errors the user has been told of, so that nobody tells the same one twice. */
export const errorsTold = (): number => errors
export const countError = (): void => void (errors += 1)
