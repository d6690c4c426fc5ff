export type GardenStage = 'seed' | 'sprout' | 'leafy' | 'bloom'

export const gardenStageForBlooms = (blooms: number): GardenStage =>
  blooms >= 8 ? 'bloom' : blooms >= 3 ? 'leafy' : blooms >= 1 ? 'sprout' : 'seed'

const soil = 'M4 21h16'
const lowLeaves = [
  'M12 17.5c0-3.6-2.2-5.7-6.5-5.7 0 3.7 2.3 5.7 6.5 5.7z',
  'M12 15c0-3.6 2.2-5.7 6.5-5.7 0 3.7-2.3 5.7-6.5 5.7z',
]

const drawings: Readonly<Record<GardenStage, readonly string[]>> = {
  seed: [
    soil,
    'M12 17.5c-2.2 0-3.5-1.5-3.5-3.4 0-2 1.7-3.6 3.5-5.1 1.8 1.5 3.5 3.1 3.5 5.1 0 1.9-1.3 3.4-3.5 3.4z',
  ],
  sprout: [soil, 'M12 21v-6', ...lowLeaves],
  leafy: [soil, 'M12 21V9', ...lowLeaves, 'M12 9c-2.2-1.6-2.2-4.3 0-6 2.2 1.7 2.2 4.4 0 6z'],
  bloom: [
    soil,
    'M12 21V9.5',
    ...lowLeaves,
    'M8.5 3.2c1.2 0 1.7.5 2.2 1.1L12 2.5l1.3 1.8c.5-.6 1-1.1 2.2-1.1v2.8a3.5 3.5 0 0 1-7 0z',
  ],
}

/** How far the user's garden has come, as a small plant. */
export function GardenStageIcon({ blooms }: { readonly blooms: number }) {
  return (
    <svg
      width={18}
      height={18}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.75}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
      focusable="false"
    >
      {drawings[gardenStageForBlooms(blooms)].map((path) => (
        <path key={path} d={path} />
      ))}
    </svg>
  )
}
