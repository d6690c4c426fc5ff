import { lazy, Suspense } from 'react'
import type { DateTimePickerProps } from './DateTimePicker.tsx'
import type { EstimatePickerProps } from './EstimatePicker.tsx'

export type { DateTimePickerProps, EstimatePickerProps }
export { Menu, type MenuProps } from './Menu.tsx'
export * from './estimates.ts'

const LazyDateTimePicker = lazy(() => import('./DateTimePicker.tsx'))
const LazyEstimatePicker = lazy(() => import('./EstimatePicker.tsx'))

/** Loaded on first use; only the control itself waits, never the screen around it. */
export const DateTimePicker = (props: DateTimePickerProps) => (
  <Suspense fallback={null}>
    <LazyDateTimePicker {...props} />
  </Suspense>
)

export const EstimatePicker = (props: EstimatePickerProps) => (
  <Suspense fallback={null}>
    <LazyEstimatePicker {...props} />
  </Suspense>
)
