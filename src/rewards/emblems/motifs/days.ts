import { flame } from '../flame.ts'
import { circlePath } from '@/ui/icons/circlePath.ts'
import { dotPath, rayPaths, type Motif } from './shapes.ts'

const consistency = {
  'show-7': [flame.outer, flame.inner],
  closer: [
    'M4 25H44',
    'M17 25A7 7 0 0 1 31 25',
    'M24 12V4',
    'M12.5 16.5L6 10',
    'M35.5 16.5L42 10',
    'M9 33.5C12 30.5 16 30.5 19 33.5S26 36.5 29 33.5S36 30.5 39 33.5',
    'M16 42C18.5 39.5 21.5 39.5 24 42S29.5 44.5 32 42',
  ],
  'active-30': [
    'M8 6H40A3 3 0 0 1 43 9V32L32 43H8A3 3 0 0 1 5 40V9A3 3 0 0 1 8 6Z',
    'M43 32H35A3 3 0 0 0 32 35V43',
    'M5 15H43',
    dotPath(14, 23),
    dotPath(24, 23),
    dotPath(34, 23),
    dotPath(14, 33),
    dotPath(24, 33),
    dotPath(33, 30),
  ],
  'full-week': [
    'M4.5 34A19.5 19.5 0 0 1 43.5 34',
    'M11.5 34A12.5 12.5 0 0 1 36.5 34',
    'M18.5 34A5.5 5.5 0 0 1 29.5 34',
    'M4.5 41H43.5',
  ],
  comeback: ['M9.5 15.5A17.5 17.5 0 1 1 6.8 28.5', 'M8.5 5.5V16H19', 'M24 15.5V26L31 30'],
  'show-30': [
    'M29 4.5C15.5 4 5 13 5 25C5 36 13.5 43.5 24 43.5C32 43.5 39 39 42 32C29 35.5 19.5 28.5 19.5 18C19.5 12 23 7 29 4.5Z',
    'M36 11V21M31 16H41',
  ],
  'show-100': [circlePath(24, 24, 8), ...rayPaths(24, 24, 13, 19, 8)],
} satisfies Record<string, Motif>

const explorer = {
  'explorer-3': [circlePath(24, 24, 18.5), 'M34 14L28 28L14 34L20 20Z', circlePath(24, 24, 0.8)],
  'green-thumb': [
    'M10 27H38V32H10Z',
    'M13 32L16 43.5H32L35 32',
    'M24 27V15',
    'M24 18C15 19 9.5 14.5 9 6C17.5 5.5 23 9.5 24 18Z',
    'M24 18C25 9.5 30.5 5.5 39 6C38.5 14.5 33 19 24 18Z',
  ],
  'explorer-6': [
    'M5 12L17.5 6.5L30.5 12L43 6.5V36L30.5 41.5L17.5 36L5 41.5Z',
    'M17.5 6.5V36',
    'M30.5 12V41.5',
  ],
  'explorer-all': [
    circlePath(24, 24, 19),
    'M5 24H43',
    'M24 5C13.5 15 13.5 33 24 43',
    'M24 5C34.5 15 34.5 33 24 43',
    'M9.5 12.5C17.5 16 30.5 16 38.5 12.5',
    'M9.5 35.5C17.5 32 30.5 32 38.5 35.5',
  ],
} satisfies Record<string, Motif>

const seasonal = {
  'strong-start': [
    'M24 4.5C32.5 4.5 39 17 39 27.5C39 37.5 32.5 43.5 24 43.5S9 37.5 9 27.5C9 17 15.5 4.5 24 4.5Z',
    'M9.5 24L15.5 29.5L21 22L27 29.5L32.5 22L38.5 26.5',
  ],
  'december-show': [
    'M24 4V44',
    'M6.7 14L41.3 34',
    'M6.7 34L41.3 14',
    'M17.5 6.5L24 13L30.5 6.5',
    'M17.5 41.5L24 35L30.5 41.5',
  ],
  'december-focus': [
    circlePath(24, 29, 14.5),
    'M19.5 15V10.5H28.5V15',
    'M24 10.5C20 8.5 21 3.5 24 3.5S28 8.5 24 10.5Z',
    'M9.7 27C18 31.5 30 31.5 38.3 27',
    'M20 15C15 23 15 35 20 43',
    'M28 15C33 23 33 35 28 43',
  ],
  'new-year': [
    ...rayPaths(24, 24, 5, 16, 8),
    dotPath(24, 3),
    dotPath(45, 24),
    dotPath(24, 45),
    dotPath(3, 24),
  ],
} satisfies Record<string, Motif>

export const dayMotifs = { ...consistency, ...explorer, ...seasonal }
