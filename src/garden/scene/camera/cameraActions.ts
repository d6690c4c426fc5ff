import { LocateFixed, RotateCcw, RotateCw, ZoomIn, ZoomOut, type IconComponent } from '@/ui/icons/icons.tsx'
import type { CameraApi } from './cameraApi.ts'

type CameraAction = {
  readonly id: string
  readonly label: string
  readonly icon: IconComponent
  /** The first one is shown beside the label. */
  readonly keys: readonly string[]
  readonly run: (camera: CameraApi) => void
}

const quarter = Math.PI / 2

/** Everything a button or a key can do to the view, in the order of the buttons. */
export const cameraActions: readonly CameraAction[] = [
  { id: 'left', label: 'Turn left', icon: RotateCcw, keys: ['Q', 'q'], run: ({ rotate }) => rotate(quarter) },
  {
    id: 'right',
    label: 'Turn right',
    icon: RotateCw,
    keys: ['E', 'e'],
    run: ({ rotate }) => rotate(-quarter),
  },
  { id: 'reset', label: 'Reset view', icon: LocateFixed, keys: ['R', 'r'], run: ({ reset }) => reset() },
  { id: 'in', label: 'Zoom in', icon: ZoomIn, keys: ['+', '='], run: ({ zoom }) => zoom(0.8) },
  { id: 'out', label: 'Zoom out', icon: ZoomOut, keys: ['-', '_'], run: ({ zoom }) => zoom(1.25) },
]
