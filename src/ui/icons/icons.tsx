/**
 * The one icon set of the application, on a 24 by 24 grid. Each icon is an export of its own and a bundle
 * carries only those it names; look an icon up by name with `appIconComponents` from `icons/byName.ts`.
 */
export * from './controls.ts'
export * from './documents.ts'
export * from './nature.ts'
export * from './people.ts'
export * from './things.ts'
export * from './time.ts'
export { createIcon } from './createIcon.tsx'
export type { IconComponent, IconProps } from './createIcon.tsx'
