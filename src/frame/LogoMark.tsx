import { useId } from 'react'

/** The leaf of the application icon. It takes the user's accent; its vein lets the surface show through. */
export function LogoMark({ size = 24 }: { readonly size?: number }) {
  const id = useId()
  return (
    <svg width={size} height={size} viewBox="108 92 288 324" aria-hidden focusable="false">
      <defs>
        <linearGradient id={`${id}leaf`} x1="0.85" y1="0.05" x2="0.2" y2="1">
          <stop offset="0" stopColor="var(--secondary-color)" />
          <stop offset="1" stopColor="var(--primary-color)" />
        </linearGradient>
        <mask id={`${id}vein`} maskUnits="userSpaceOnUse" x="0" y="0" width="512" height="512">
          <rect width="512" height="512" fill="white" />
          <path
            d="M118 424c34-92 90-156 160-204"
            fill="none"
            stroke="black"
            strokeWidth="30"
            strokeLinecap="round"
          />
        </mask>
      </defs>
      <path
        d="M372 118C228 112 132 176 132 286c0 62 42 106 102 106 106 0 150-122 138-274Z"
        fill={`url(#${id}leaf)`}
        mask={`url(#${id}vein)`}
      />
    </svg>
  )
}
