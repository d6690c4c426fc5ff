/*
 * Builds the icons for objects, from buildings, devices and vehicles to tools and bags, while the
 * module loads. Drawings mix rectangles, circles and dots with path strings, and the parts are
 * fitted by matching coordinates: a stand, handle or stem begins on the edge computed from the
 * shape it touches. Changing such a shape therefore means adjusting the strokes that meet it. Only
 * the battery outline is shared within the set; the ring and the square frame are common to other
 * sets as well.
 */
import { createIcon } from './createIcon.tsx'
import { frame, ring } from './shapes.ts'

export const Home = createIcon('Home', [
  'M4 11.4a3 3 0 0 1 1-2.2l5-4.5a3 3 0 0 1 4 0l5 4.5a3 3 0 0 1 1 2.2v6.1a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3zM9 20.5V16a3 3 0 0 1 6 0v4.5',
])
export const Door = createIcon('Door', [
  'M6 20.5V6.5a3 3 0 0 1 3-3h6a3 3 0 0 1 3 3v14M3.5 20.5h17',
  [14.5, 12.5],
])
/**
 * The frame reaches from y 3.5 to 17.5; the bars span it fully and cross at its middle, (12,
 * 10.5). The sill at y 20.5 stands apart.
 */
export const WindowPane = createIcon('WindowPane', [[5, 3.5, 14, 14, 3], 'M12 3.5v14M5 10.5h14M3.5 20.5h17'])
/** Also what is made of wood. */
export const Log = createIcon('Log', [
  [7.25, 13.5, 4.25],
  [7.25, 13.5],
  'M7.25 9.25H17a4.25 4.25 0 0 1 0 8.5H7.25M13.5 9.25l2.25-4M14.5 13.5h3',
])
/**
 * The meridian is one closed outline. The s command mirrors the previous control point, so the
 * curve passes its widest point at (15.8, 12) without a kink.
 */
export const Globe = createIcon('Globe', [
  ring,
  'M3 12h18M12 3c2.6 2.6 3.8 5.6 3.8 9s-1.2 6.4-3.8 9c-2.6-2.6-3.8-5.6-3.8-9S9.4 5.6 12 3z',
])
export const Monitor = createIcon('Monitor', [[3, 4, 18, 12.5, 3], 'M12 16.5v4M8 20.5h8'])
export const Keyboard = createIcon('Keyboard', [
  [3, 5.5, 18, 13, 3],
  [7.25, 9.75],
  [12, 9.75],
  [16.75, 9.75],
  'M8.5 14.5h7',
])
export const Camera = createIcon('Camera', [
  'M6 7h1.4a1.5 1.5 0 0 0 1.3-.8l.5-.9A2.5 2.5 0 0 1 11.4 4h1.2a2.5 2.5 0 0 1 2.2 1.3l.5.9a1.5 1.5 0 0 0 1.3.8H18a3 3 0 0 1 3 3v6.5a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V10a3 3 0 0 1 3-3z',
  [12, 13, 3.25],
])
export const Image = createIcon('Image', [frame, [8.75, 8.75], 'M20 15l-2.1-2.1a2 2 0 0 0-2.8 0L8 20'])
/**
 * Cannot use the shared frame, because the corner at the top right stays open: the outline runs
 * from (12, 4) round to (20, 12), and the plus is centred in the gap at (18, 6).
 */
export const ImagePlus = createIcon('ImagePlus', [
  'M12 4H7.5A3.5 3.5 0 0 0 4 7.5v9A3.5 3.5 0 0 0 7.5 20h9a3.5 3.5 0 0 0 3.5-3.5V12M18 3v6M15 6h6M20 15.5l-1.6-1.6a2 2 0 0 0-2.8 0L9.5 20',
  [8.75, 9.25],
])
export const Palette = createIcon('Palette', [
  'M12 3a9 9 0 0 0 0 18c1.5 0 2.2-1 2.2-2 0-.9-.6-1.3-.6-2.2 0-1.2 1-1.8 2.1-1.8h1.8a3.5 3.5 0 0 0 3.5-3.5C21 6.8 17 3 12 3z',
  [7.5, 12],
  [9.5, 7.75],
  [14.5, 7.75],
])
/**
 * The radius 3 is half the width 6, so the top and bottom are half circles and the straight part
 * between the corners is 6 - 2 × 3 = 0. A larger radius would make that length negative and spoil
 * the outline.
 */
export const Mic = createIcon('Mic', [[9, 3, 6, 11, 3], 'M5.5 11.5a6.5 6.5 0 0 0 13 0M12 18v3'])
export const Music = createIcon('Music', [
  [6.5, 17.5, 2.75],
  [17.25, 15.5, 2.75],
  'M9.25 17.5V6.8a1.5 1.5 0 0 1 1.2-1.5l8-1.6A1.3 1.3 0 0 1 20 5v10.5',
])
export const Headphones = createIcon('Headphones', [
  [4, 13.25, 4.5, 6.75, 2],
  [15.5, 13.25, 4.5, 6.75, 2],
  'M4 15.5V12a8 8 0 0 1 16 0v3.5',
])
export const Trophy = createIcon('Trophy', [
  'M7.5 4h9v6a4.5 4.5 0 0 1-9 0zM7.5 6H4.25c0 3 1.2 4.75 3.5 5.25M16.5 6h3.25c0 3-1.2 4.75-3.5 5.25M12 14.5v6M8 20.5h8',
])
export const Gift = createIcon('Gift', [
  [4, 8, 16, 4.5, 1.25],
  'M5.5 12.5v5a3 3 0 0 0 3 3h7a3 3 0 0 0 3-3v-5M12 8v12.5M12 8C9 8 7.25 7 7.25 5.25A1.9 1.9 0 0 1 9.2 3.5C11 3.5 12 5.5 12 8zM12 8c3 0 4.75-1 4.75-2.75a1.9 1.9 0 0 0-1.95-1.75C13 3.5 12 5.5 12 8z',
])
export const Target = createIcon('Target', [ring, [12, 12, 4.75], [12, 12]])
export const Flag = createIcon('Flag', [
  'M5.5 21V4M5.5 4.5c2-1 4-1 6.5 0s4.5 1 7 0V14c-2.5 1-4.5 1-7 0s-4.5-1-6.5 0',
])
export const Wand2 = createIcon('Wand2', [
  'M4.2 17.1L14.8 6.5a1.8 1.8 0 0 1 2.5 2.5L6.7 19.6a1.8 1.8 0 0 1-2.5-2.5zM12.5 8.8l2.5 2.5M7.5 3.8v4M5.5 5.8h4M18.5 14.3v4M16.5 16.3h4',
])
export const PartyPopper = createIcon('PartyPopper', [
  'M8.3 9.2L3.9 19a.85.85 0 0 0 1.1 1.1l9.8-4.4zM12 10.5c2-1 2.2-3.5 1-6.5M14 12.5c1.5-1.5 4-2 6.5-1',
  [18, 6.5],
  [19, 16],
  [8, 4.5],
])
export const Lightbulb = createIcon('Lightbulb', [
  'M9 17c-.2-1.6-3-3.4-3-7.5a6 6 0 0 1 12 0c0 4.1-2.8 5.9-3 7.5zM9.75 20.5h4.5',
])
export const Rocket = createIcon('Rocket', [
  'M12 3c3 2 4.5 5 4.5 8.5V16h-9v-4.5C7.5 8 9 5 12 3zM7.5 11.5l-3 3v4l3-2.5M16.5 11.5l3 3v4l-3-2.5M12 19v2',
  [12, 10.25],
])
/**
 * A tab spans a chord of 4.5 on a radius of 2.6. The large-arc flag picks the longer way round,
 * which makes the tab bulge wider than its neck; flag 0 would leave a shallow bump.
 */
export const Puzzle = createIcon('Puzzle', [
  'M5.5 7.5h3a2.6 2.6 0 1 1 4.5 0h2A1.5 1.5 0 0 1 16.5 9v2a2.6 2.6 0 1 1 0 4.5v3A1.5 1.5 0 0 1 15 20H5.5A1.5 1.5 0 0 1 4 18.5V9a1.5 1.5 0 0 1 1.5-1.5z',
])
/**
 * The straps run between the rings along the diagonals: 12 - 9 × 0.707 is 5.64 on the outer one,
 * and 5.64 + 3.7 = 9.34 lies on the inner one of radius 3.75.
 */
export const LifeBuoy = createIcon('LifeBuoy', [
  ring,
  [12, 12, 3.75],
  'M5.64 5.64l3.7 3.7M18.36 5.64l-3.7 3.7M18.36 18.36l-3.7-3.7M5.64 18.36l3.7-3.7',
])
export const Clapperboard = createIcon('Clapperboard', [
  [3.5, 4.5, 17, 15, 3],
  'M3.5 9.75h17M9.75 4.5l-2 5.25M16.25 4.5l-2 5.25',
])
export const Coffee = createIcon('Coffee', [
  'M4.1 9h12v6a5 5 0 0 1-5 5h-2a5 5 0 0 1-5-5zM16.1 10.5h1a3 3 0 0 1 0 6h-1.3M8.1 3.5v2M12.1 3.5v2',
])
export const Utensils = createIcon('Utensils', [
  'M4.5 3.5v4a3.5 3.5 0 0 0 7 0v-4M8 3.5v17M19 20.5v-17c-2.6 1.5-4 4.5-4 8 0 1.2.6 1.75 1.5 1.75H19',
])
export const Dumbbell = createIcon('Dumbbell', [
  'M6.75 6.5v11M3.25 9.25v5.5M17.25 6.5v11M20.75 9.25v5.5M6.75 12h10.5',
])
export const Bike = createIcon('Bike', [
  [6.25, 15.25, 3.5],
  [17.75, 15.25, 3.5],
  'M6.25 15.25l3.75-6h5.7L12 15.25M10 9.25v-3M8.25 6.25h3.5M17.75 15.25l-3.1-9.5h2.6',
])
export const Car = createIcon('Car', [
  [3.5, 11, 17, 6.5, 2.5],
  'M5 11l1.6-4.4A2.5 2.5 0 0 1 9 5h6a2.5 2.5 0 0 1 2.4 1.6L19 11M6 17.5v2M18 17.5v2',
  [7.5, 14.25],
  [16.5, 14.25],
])
export const Plane = createIcon('Plane', [
  'M12 3a1.75 1.75 0 0 1 1.75 1.75V9.5l6.75 4v2l-6.75-2v4L16 19.25V21l-4-1-4 1v-1.75l2.25-1.75v-4l-6.75 2v-2l6.75-4V4.75A1.75 1.75 0 0 1 12 3z',
])
export const Landmark = createIcon('Landmark', [
  'M12 4l8 5H4zM6.5 12.25v4.5M12 12.25v4.5M17.5 12.25v4.5M4 20h16',
])
export const Briefcase = createIcon('Briefcase', [
  [3, 7.5, 18, 12.5, 3],
  'M8.5 7.5V6a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2v1.5M3 13h18',
])
export const GraduationCap = createIcon('GraduationCap', [
  'M12 5l9 4.5-9 4.5-9-4.5zM6.5 11.5v4.25c0 1.2 2.5 2.75 5.5 2.75s5.5-1.55 5.5-2.75V11.5M21 9.5V15',
])
export const Armchair = createIcon('Armchair', [
  'M6.5 10v-3a3 3 0 0 1 3-3h5a3 3 0 0 1 3 3v3M7.5 14h9v-1.75a2.25 2.25 0 1 1 3.5 1.9V15.5a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 15.5v-1.35a2.25 2.25 0 1 1 3.5-1.9zM7 18v2M17 18v2',
])
export const Backpack = createIcon('Backpack', [
  'M5.5 12a6.5 6.5 0 0 1 13 0v5.5a3 3 0 0 1-3 3h-7a3 3 0 0 1-3-3zM9.5 6V5a2 2 0 0 1 2-2h1a2 2 0 0 1 2 2v1M8.75 20.5v-3.75a1.5 1.5 0 0 1 1.5-1.5h3.5a1.5 1.5 0 0 1 1.5 1.5v3.75M9.75 11h4.5',
])
export const ShoppingBag = createIcon('ShoppingBag', [
  'M6.3 8h11.4a1.5 1.5 0 0 1 1.5 1.4l.6 7.9a3 3 0 0 1-3 3.2H7.2a3 3 0 0 1-3-3.2l.6-7.9A1.5 1.5 0 0 1 6.3 8zM8.5 11V7a3.5 3.5 0 0 1 7 0v4',
])
export const ShoppingBasket = createIcon('ShoppingBasket', [
  'M3.5 10h17l-1.6 7.6a3 3 0 0 1-2.9 2.4H8a3 3 0 0 1-2.9-2.4zM7.5 10l2.75-6M16.5 10l-2.75-6M10 13.5v3M14 13.5v3',
])
export const ShoppingCart = createIcon('ShoppingCart', [
  'M3 4h1.6a1.5 1.5 0 0 1 1.5 1.2L7.8 14a2 2 0 0 0 2 1.6H17a2 2 0 0 0 2-1.5L20.5 8H6.7',
  [10, 19.5],
  [17, 19.5],
])
/**
 * The rear coin has its centre near (15, 15) and is drawn as a long arc that stops about two units
 * outside the front coin, so no line shows through it.
 */
export const Coins = createIcon('Coins', [[9, 9, 5.5], 'M16.4 9.7A5.5 5.5 0 1 1 9.7 16.4M9 7v4'])
export const Wallet = createIcon('Wallet', [
  'M17 8V6.5a2 2 0 0 0-2-2H6a2 2 0 0 0-2 2V17a3 3 0 0 0 3 3h10a3 3 0 0 0 3-3v-6a3 3 0 0 0-3-3H5.5',
  [16, 14],
])
export const Gamepad2 = createIcon('Gamepad2', [
  'M8.25 6.5h7.5a5 5 0 0 1 4.95 4.3l.6 4.2a2.6 2.6 0 0 1-4.6 2L15 15H9l-1.7 2a2.6 2.6 0 0 1-4.6-2l.6-4.2a5 5 0 0 1 4.95-4.3zM8.5 9.25v3M7 10.75h3',
  [15.5, 10.75],
])
export const Code = createIcon('Code', ['M8 7l-5 5 5 5M16 7l5 5-5 5'])
export const Code2 = createIcon('Code2', ['M7.5 7.5L3 12l4.5 4.5M16.5 7.5L21 12l-4.5 4.5M13.75 5l-3.5 14'])
export const Wrench = createIcon('Wrench', [
  'M19.9 7.4a5 5 0 0 1-6.6 6.3l-6.1 6.1a2.1 2.1 0 0 1-3-3l6.1-6.1a5 5 0 0 1 6.3-6.6L13.7 7v3.3H17z',
])
/**
 * The as const keeps this a tuple of five numbers; a plain array would widen to number[] and not
 * fit Primitive. The right edge is at x 18.5, so the terminal at x 21 stands clear of it.
 */
const battery = [3, 7.5, 15.5, 9, 3] as const
export const Battery = createIcon('Battery', [battery, 'M21 10.75v2.5M7 11v2M10.75 11v2M14.5 11v2'])
export const BatteryLow = createIcon('BatteryLow', [battery, 'M21 10.75v2.5M7 11v2'])
/**
 * The head is a half circle around (12, 10), the point the inner circle is centred on too.
 */
export const MapPin = createIcon('MapPin', [
  'M12 21c-4.5-4.2-7-7.7-7-11a7 7 0 0 1 14 0c0 3.3-2.5 6.8-7 11z',
  [12, 10, 2.5],
])
