import type { CSSProperties } from 'react'

export type SproutIconProps = {
  readonly size?: number
  /** 0 to 1: one leaf is filled on the way, both at the end. */
  readonly progress?: number
  readonly strokeWidth?: number
  readonly className?: string
  /** Makes it an image with this name; without it screen readers pass over the sprout. */
  readonly title?: string
}

const leftLeaf = 'M12 15C11.6 10.4 9.2 7.8 4.4 7.6C4.6 12.4 7.2 15 12 15Z'
const rightLeaf = 'M12 12.2C12.2 7 14.9 4.2 20 4C19.8 9.3 17.2 12 12 12.2Z'

const besideText: CSSProperties = { display: 'inline-block', verticalAlign: '-0.18em', flexShrink: 0 }

export function SproutIcon({
  size = 18,
  progress = 0,
  strokeWidth = 1.75,
  className,
  title,
}: SproutIconProps) {
  const grown = Number(progress) || 0
  const leaf = (filled: boolean) => (filled ? { fill: 'currentColor', fillOpacity: 0.9 } : {})
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={className}
      style={besideText}
      focusable="false"
      {...(title ? { role: 'img', 'aria-label': title } : { 'aria-hidden': true })}
    >
      {title && <title>{title}</title>}
      <path d="M12 21V12" />
      <path d={leftLeaf} {...leaf(grown > 0)} />
      <path d={rightLeaf} {...leaf(grown >= 1)} />
    </svg>
  )
}
