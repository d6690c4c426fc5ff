/*
 * Draws the room as plain SVG shapes, which RoomScene hands to the canvas as its scenery. The
 * shapes are laid out for a picture of 800 by 500: wall down to 360, floor for the remaining 140.
 * Later shapes cover earlier ones, so the order runs from wall and floor over window and curtains
 * to the cactus. Only the sky in the panes and the veil on top depend on the hour.
 */
import type { SceneHour } from '@/garden/scene/sceneHour.ts'
import { roomLights } from './roomLights.ts'
import { roomPalette as c } from './roomPalette.ts'

/**
 * Opacity of the dark veil over the whole picture, from none by day to 0.42 at night. Its
 * rectangle has to stay last, as anything drawn after it would keep its daylight colours.
 */
const dark = { morning: 0, day: 0, evening: 0.2, night: 0.42 } as const

/** The room with its cactus as a flat picture. */
export const RoomStill = ({ hour }: { readonly hour: SceneHour }) => (
  <>
    <rect width="800" height="360" fill="#f4e6d2" />
    <rect y="360" width="800" height="140" fill="#dfb78e" />
    <path d="M0 404H800M0 454H800M210 360V404M560 404V454M330 454V500" stroke="#c79a6e" strokeWidth="2" />
    <rect y="350" width="800" height="12" fill={c.woodDark} />
    <path d="M300 372L470 372L400 470L190 470Z" fill="#fff3d6" opacity=".45" />

    <rect x="282" y="92" width="196" height="170" rx="6" fill={c.white} />
    <path
      d="M292 102H375V172H292ZM385 102H468V172H385ZM292 182H375V252H292ZM385 182H468V252H385Z"
      fill={roomLights[hour].windowSky}
    />
    <rect x="268" y="260" width="224" height="12" rx="5" fill={c.white} />
    <path
      d="M258 84H300C302 150 292 210 296 258H262C266 200 256 140 258 84ZM460 84H502C504 140 494 200 498 258H464C468 210 458 150 460 84Z"
      fill="#efc6ad"
    />
    <rect x="246" y="78" width="268" height="7" rx="3.5" fill={c.woodDark} />

    <ellipse cx="610" cy="446" rx="56" ry="9" opacity=".14" />
    <path d="M594 384V318a20 20 0 0 1 40 0v66z" fill={c.leaf} />
    <path d="M632 352h12q8 0 8-8v-10a8 8 0 0 1 16 0v14q0 20-20 20h-16z" fill={c.leaf} />
    <path d="M608 312V380M620 312V380" stroke={c.leafDark} strokeWidth="3" strokeLinecap="round" />
    <path d="M604 300q10-16 20 0q-10 8-20 0z" fill="#f29bb0" />
    <path d="M574 384H654L644 446H584Z" fill={c.terracotta} />
    <rect x="568" y="376" width="92" height="18" rx="6" fill="#d97f5c" />
    <rect width="800" height="500" fill="#23233f" opacity={dark[hour]} />
  </>
)
