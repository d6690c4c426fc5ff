import type { CSSProperties } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { categoryHue, resolveCategoryIcon, type TaskCategory } from './categories.ts'
import styles from './CategoryIcon.module.css'
import { appIconComponents } from '@/ui/icons/byName.ts'

export type CategoryIconProps = {
  /** An icon reference; the category's own by default. */
  readonly value?: string | undefined
  readonly category?: Partial<TaskCategory> | null | undefined
  readonly name?: string | undefined
  readonly hue?: number | undefined
  readonly size?: number
  readonly className?: string | undefined
  /** Without the tinted tile. */
  readonly bare?: boolean
}

export function CategoryIcon({
  category,
  name,
  value = category?.icon,
  hue = categoryHue(category, name),
  size = 28,
  className,
  bare = false,
}: CategoryIconProps) {
  const icon = resolveCategoryIcon(value)
  const Icon = icon.kind === 'icon' ? appIconComponents[icon.name] : null
  const style = { '--category-hue': hue, width: size, height: size } as CSSProperties
  return (
    <span aria-hidden="true" className={classes(styles.tile, bare && styles.bare, className)} style={style}>
      {Icon && <Icon size={Math.round(size * 0.54)} strokeWidth={1.9} />}
      {icon.kind === 'emoji' && <EmojiIcon e={icon.emoji} size={Math.round(size * 0.52)} />}
    </span>
  )
}
