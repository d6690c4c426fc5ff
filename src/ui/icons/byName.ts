import * as icons from './icons.tsx'
import type { IconComponent } from './createIcon.tsx'

const { createIcon: _factory, ...components } = icons

export type IconName = keyof typeof components

/** Every icon by its name, for what is chosen or stored as a name. */
export const appIconComponents: Readonly<Record<IconName, IconComponent>> = components
