import * as icons from './icons.tsx'
import type { IconComponent } from './createIcon.tsx'

const { createIcon: _factory, ...components } = icons

export type IconName = keyof typeof components

/** Every icon by its name. Importing this map puts the whole set into the bundle; prefer the named exports. */
export const appIconComponents: Readonly<Record<IconName, IconComponent>> = components
