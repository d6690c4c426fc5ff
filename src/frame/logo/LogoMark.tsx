import { useId } from 'react'
import { leafPath, LeafPaint } from './logoLeaf.tsx'

/** The leaf of the application icon. It takes the user's accent; its vein lets the surface show through. */
export function LogoMark({ size = 24 }: { readonly size?: number }) {
  const id = useId()
  return (
    <svg width={size} height={size} viewBox="108 92 288 324" aria-hidden focusable="false">
      <LeafPaint id={id} veinWidth={30} />
      <path d={leafPath} fill={`url(#${id}leaf)`} mask={`url(#${id}vein)`} />
    </svg>
  )
}
