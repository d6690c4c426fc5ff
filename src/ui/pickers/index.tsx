import { lazy, Suspense } from 'react'
import type { DateTimePickerProps } from './DateTimePicker.tsx'
import type { EstimatePickerProps } from './EstimatePicker.tsx'
import type { MenuProps } from './Menu.tsx'

export type { DateTimePickerProps, EstimatePickerProps, MenuProps }
export * from './estimates.ts'

const LazyDateTimePicker = lazy(() => import('./DateTimePicker.tsx'))
const LazyEstimatePicker = lazy(() => import('./EstimatePicker.tsx'))
const LazyMenu = lazy(() => import('./Menu.tsx'))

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

export const Menu = (props: MenuProps) => (
  <Suspense fallback={null}>
    <LazyMenu {...props} />
  </Suspense>
)
