/**
 * The one icon set of the application, on a 24 by 24 grid. Each icon is an export of its own and a bundle
 * carries only those it names; look an icon up by name with `appIconComponents` from `icons/byName.ts`.
 */
export * from './icons/controls.ts'
export * from './icons/documents.ts'
export * from './icons/nature.ts'
export * from './icons/people.ts'
export * from './icons/things.ts'
export * from './icons/time.ts'
export { createIcon } from './icons/createIcon.tsx'
export type { IconComponent, IconProps } from './icons/createIcon.tsx'
