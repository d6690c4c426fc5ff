import type { Ref, SVGProps } from 'react'
import { circlePath } from './circlePath.ts'

/**
 * One stroke or dot on the 24 by 24 grid: path data, a circle [cx, cy, r], a rounded rectangle
 * [x, y, width, height, radius] or a filled dot [cx, cy].
 */
export type Primitive =
  | string
  | readonly [cx: number, cy: number, r: number]
  | readonly [x: number, y: number, width: number, height: number, radius: number]
  | readonly [cx: number, cy: number]

export type Drawing = readonly Primitive[]

export interface IconProps extends Omit<SVGProps<SVGSVGElement>, 'ref' | 'children'> {
  /** Pixels, or any CSS length such as "1.15em". */
  readonly size?: number | string | undefined
  readonly color?: string | undefined
  /** In units of the 24-unit grid. */
  readonly strokeWidth?: number | string | undefined
  /** Keeps the line as wide on screen as it is at 24 px, whatever the size in pixels. */
  readonly absoluteStrokeWidth?: boolean | undefined
  /** Names the icon for assistive technology, as `aria-label` does. */
  readonly title?: string | undefined
  readonly ref?: Ref<SVGSVGElement> | undefined
}

export interface IconComponent {
  (props: IconProps): React.JSX.Element
  readonly displayName: string
}

const DOT_RADIUS = 1.2

function rectanglePath(x: number, y: number, width: number, height: number, radius: number): string {
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx * radius} ${dy * radius}`
  const [across, down] = [width - 2 * radius, height - 2 * radius]
  return `M${x + radius} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`
}

function linePath(primitive: Primitive): string {
  if (typeof primitive === 'string') return primitive
  if (primitive.length === 2) return ''
  return primitive.length === 3 ? circlePath(...primitive) : rectanglePath(...primitive)
}

const dotPath = (primitive: Primitive): string =>
  typeof primitive !== 'string' && primitive.length === 2 ? circlePath(...primitive, DOT_RADIUS) : ''

/** All lines are one path and all dots another: a screen holds hundreds of icons. */
function draw(drawing: Drawing) {
  const dots = drawing.map(dotPath).join('')
  return (
    <>
      <path d={drawing.map(linePath).join('')} />
      {dots && <path d={dots} fill="currentColor" stroke="none" />}
    </>
  )
}

function strokeFor(width: number | string, size: number | string, absolute: boolean): number | string {
  const pixels = Number(size)
  return absolute && pixels > 0 ? (Number(width) * 24) / pixels : width
}

/** Free of side effects, so that a bundle keeps only the icons it draws. */
/* @__NO_SIDE_EFFECTS__ */
export function createIcon(name: string, drawing: Drawing): IconComponent {
  let drawn: React.JSX.Element | undefined
  function Icon({
    size = 24,
    color = 'currentColor',
    strokeWidth = 1.75,
    absoluteStrokeWidth = false,
    className = '',
    ...rest
  }: IconProps) {
    const label = rest['aria-label'] ?? rest.title
    return (
      <svg
        viewBox="0 0 24 24"
        width={size}
        height={size}
        fill="none"
        stroke={color}
        strokeWidth={strokeFor(strokeWidth, size, absoluteStrokeWidth)}
        strokeLinecap="round"
        strokeLinejoin="round"
        focusable="false"
        className={`app-icon app-icon-${name} ${className}`.trimEnd()}
        {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
        {...rest}
      >
        {(drawn ??= draw(drawing))}
      </svg>
    )
  }
  Icon.displayName = name
  return Icon
}
