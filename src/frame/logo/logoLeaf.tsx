/** Outline of the leaf in the application icon, in its space of 512 units. */
export const leafPath = 'M372 118C228 112 132 176 132 286c0 62 42 106 102 106 106 0 150-122 138-274Z'

/** The accent that fills the leaf, as `{id}leaf`, and the vein that lets the surface show through, as `{id}vein`. */
export function LeafPaint({ id, veinWidth }: { readonly id: string; readonly veinWidth: number }) {
  return (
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
          strokeWidth={veinWidth}
          strokeLinecap="round"
        />
      </mask>
    </defs>
  )
}
