export type GardenStage = 'seed' | 'sprout' | 'leafy' | 'bloom'

export const gardenStageForBlooms = (blooms: number): GardenStage =>
  blooms >= 8 ? 'bloom' : blooms >= 3 ? 'leafy' : blooms >= 1 ? 'sprout' : 'seed'

const soil = 'M5 20.5h14'
const leaves = 'M12 15.5c-.2-3-2-4.9-5-5 0 3 1.9 5 5 5zM12 13c.2-3 2-4.9 5-5 0 3-1.9 5-5 5z'
const upperLeaves = 'M12 9.5c-.1-2-1.4-3.4-3.5-3.5 0 2.1 1.4 3.5 3.5 3.5z'

const drawings: Readonly<Record<GardenStage, readonly string[]>> = {
  seed: [soil, 'M12 17.5c-1.7 0-2.8-1.1-2.8-2.5s1.5-2.8 2.8-4c1.3 1.2 2.8 2.6 2.8 4s-1.1 2.5-2.8 2.5z'],
  sprout: [soil, 'M12 20.5V13', leaves],
  leafy: [soil, 'M12 20.5V6.5', leaves, upperLeaves],
  bloom: [
    soil,
    'M12 20.5V9',
    leaves,
    'M12 9a2.6 2.6 0 0 1-2.6-2.6c0-1.2 1-2 1.5-3.4.5.5.9 1 1.1 1.4.2-.4.6-.9 1.1-1.4.5 1.4 1.5 2.2 1.5 3.4A2.6 2.6 0 0 1 12 9z',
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
