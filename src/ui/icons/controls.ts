/*
 * Builds the icon components for navigation, playback, editing, transfer, visibility and
 * protection when the module loads. Outlines used more than once are constants and stand above the
 * createIcon calls that read them, because those calls run at once from top to bottom. A component
 * keeps its drawing and turns it into SVG on first render, joining the stroke strings into one
 * path. A string therefore has to open with an absolute M, or it would start from where the
 * previous outline ended. Nothing is filled except dots, so an outline cannot hide another one
 * drawn beneath it.
 */
import { createIcon } from './createIcon.tsx'
import { frame, ring, slash } from './shapes.ts'
import type { Primitive } from './createIcon.tsx'

const lens: Primitive = [10.5, 10.5, 6.5]
/**
 * Starts 4.75 right of and below the lens centre, which is about 6.72 along the diagonal against a
 * radius of 6.5, so at the default stroke width the round line end meets the rim without poking
 * inside.
 */
const lensHandle = 'M15.25 15.25l5 5'
const tray = 'M4 16a4 4 0 0 0 4 4h8a4 4 0 0 0 4-4'
const speaker = 'M11.5 5L7.5 8.5H5A1.5 1.5 0 0 0 3.5 10v4A1.5 1.5 0 0 0 5 15.5h2.5l4 3.5z'

export const ChevronDown = createIcon('ChevronDown', ['M6.5 9.25l5.5 5.5 5.5-5.5'])
export const ChevronUp = createIcon('ChevronUp', ['M6.5 14.75l5.5-5.5 5.5 5.5'])
export const ChevronLeft = createIcon('ChevronLeft', ['M14.75 6.5l-5.5 5.5 5.5 5.5'])
export const ChevronRight = createIcon('ChevronRight', ['M9.25 6.5l5.5 5.5-5.5 5.5'])
export const ChevronsUp = createIcon('ChevronsUp', ['M6.5 11.5L12 6l5.5 5.5M6.5 18l5.5-5.5 5.5 5.5'])
export const ArrowLeft = createIcon('ArrowLeft', ['M19.5 12h-15M10.5 6l-6 6 6 6'])
export const ArrowRight = createIcon('ArrowRight', ['M4.5 12h15M13.5 6l6 6-6 6'])
export const ArrowUp = createIcon('ArrowUp', ['M12 19.5v-15M6 10.5l6-6 6 6'])
export const ArrowDown = createIcon('ArrowDown', ['M12 4.5v15M6 13.5l6 6 6-6'])
export const ArrowUpRight = createIcon('ArrowUpRight', ['M6.5 17.5l11-11M8.5 6.5h9v9'])
export const ArrowDownUp = createIcon('ArrowDownUp', [
  'M7.5 4.5v15M3.5 15.5l4 4 4-4M16.5 19.5v-15M12.5 8.5l4-4 4 4',
])
export const ArrowRightCircle = createIcon('ArrowRightCircle', [ring, 'M8 12h8M12.5 8.5L16 12l-3.5 3.5'])
export const CornerDownLeft = createIcon('CornerDownLeft', [
  'M19.5 5.25v6a3 3 0 0 1-3 3h-12M9 9.75l-4.5 4.5 4.5 4.5',
])

export const Check = createIcon('Check', ['M5 12.25L9.75 17 19 7'])
/**
 * One drawing under two names: the components differ in displayName and CSS class, while a change
 * to the strokes reaches both. CheckSquare repeats the tick as its own string and has to be edited
 * separately.
 */
const checkedRing: readonly Primitive[] = [ring, 'M8 12.25L10.75 15 16 9.25']
export const CheckCircle = createIcon('CheckCircle', checkedRing)
export const CheckCircle2 = createIcon('CheckCircle2', checkedRing)
export const CheckSquare = createIcon('CheckSquare', [frame, 'M8 12.25L10.75 15 16 9.25'])
export const Circle = createIcon('Circle', [ring])
export const Square = createIcon('Square', [frame])
export const X = createIcon('X', ['M6 6l12 12M18 6L6 18'])
export const Plus = createIcon('Plus', ['M12 5v14M5 12h14'])
export const Minus = createIcon('Minus', ['M5 12h14'])
export const Menu = createIcon('Menu', ['M4 6.5h16M4 12h16M4 17.5h16'])
/**
 * Two numbers make a filled dot of radius 1.2, so strokeWidth has no effect here. The same holds
 * for GripVertical, and for both the stroke path is empty.
 */
export const MoreHorizontal = createIcon('MoreHorizontal', [
  [5.5, 12],
  [12, 12],
  [18.5, 12],
])
export const AlertCircle = createIcon('AlertCircle', [ring, 'M12 7.5v5', [12, 16.25]])
/**
 * The stem ends at y 13.77 rather than 12.5 as in AlertCircle, so the dot sits half a unit lower,
 * at 16.75, which keeps the two apart.
 */
export const HelpCircle = createIcon('HelpCircle', [
  ring,
  'M9.25 9.5a2.75 2.75 0 1 1 4.3 2.27c-1 .65-1.55 1.1-1.55 2',
  [12, 16.75],
])
export const ParkingCircle = createIcon('ParkingCircle', [
  ring,
  'M9.75 16.5v-9h2.75a2.75 2.75 0 0 1 0 5.5H9.75',
])
export const GripVertical = createIcon('GripVertical', [
  [9, 6],
  [15, 6],
  [9, 12],
  [15, 12],
  [9, 18],
  [15, 18],
])
/**
 * Eight spokes run between radius 9 and radius 5 around (12, 12). Diagonal ends come from the
 * radius times 0.707: 12 + 9 × 0.707 is 18.36 and 12 + 5 × 0.707 is 15.54. An eighth of a turn
 * maps the icon onto itself.
 */
export const Loader = createIcon('Loader', [
  'M12 3v4M18.36 5.64l-2.82 2.82M21 12h-4M18.36 18.36l-2.82-2.82M12 21v-4M5.64 18.36l2.82-2.82M3 12h4M5.64 5.64l2.82 2.82',
])

export const Search = createIcon('Search', [lens, lensHandle])
export const ZoomIn = createIcon('ZoomIn', [lens, lensHandle, 'M10.5 8v5M8 10.5h5'])
export const ZoomOut = createIcon('ZoomOut', [lens, lensHandle, 'M8 10.5h5'])
/**
 * Eight teeth in absolute coordinates: the arcs of radius 9.1 are the tooth tops, those of radius
 * 7 the gaps between them. Both are centred on (12, 12), so a new radius means computing the
 * points again.
 */
export const Settings = createIcon('Settings', [
  'M10.31 5.21L10.5 3.02A9.1 9.1 0 0 1 13.5 3.02L13.69 5.21A7 7 0 0 1 15.61 6L17.28 4.59A9.1 9.1 0 0 1 19.41 6.72L18 8.39A7 7 0 0 1 18.79 10.31L20.98 10.5A9.1 9.1 0 0 1 20.98 13.5L18.79 13.69A7 7 0 0 1 18 15.61L19.41 17.28A9.1 9.1 0 0 1 17.28 19.41L15.61 18A7 7 0 0 1 13.69 18.79L13.5 20.98A9.1 9.1 0 0 1 10.5 20.98L10.31 18.79A7 7 0 0 1 8.39 18L6.72 19.41A9.1 9.1 0 0 1 4.59 17.28L6 15.61A7 7 0 0 1 5.21 13.69L3.02 13.5A9.1 9.1 0 0 1 3.02 10.5L5.21 10.31A7 7 0 0 1 6 8.39L4.59 6.72A9.1 9.1 0 0 1 6.72 4.59L8.39 6A7 7 0 0 1 10.31 5.21z',
  [12, 12, 2.9],
])
/**
 * The lines stop at the rim of the knobs instead of passing under them, as nothing hides a line
 * inside a circle. The upper knob at x 14 with radius 3 spans 11 to 17, exactly the gap between
 * the line pieces.
 */
export const Settings2 = createIcon('Settings2', [
  'M4 7.5h7M17 7.5h3M4 16.5h3M13 16.5h7',
  [14, 7.5, 3],
  [10, 16.5, 3],
])
export const Sliders = createIcon('Sliders', [
  'M5.5 4v8.5M5.5 17v3M12 4v2.5M12 11v9M18.5 4v8.5M18.5 17v3',
  [5.5, 14.75, 2.25],
  [12, 8.75, 2.25],
  [18.5, 14.75, 2.25],
])
export const SlidersHorizontal = createIcon('SlidersHorizontal', [
  'M4 5.5h8.5M17 5.5h3M4 12h2.5M11 12h9M4 18.5h8.5M17 18.5h3',
  [14.75, 5.5, 2.25],
  [8.75, 12, 2.25],
  [14.75, 18.5, 2.25],
])

export const Download = createIcon('Download', [tray, 'M12 4v11M7.5 10.5L12 15l4.5-4.5'])
export const Upload = createIcon('Upload', [tray, 'M12 15V4M7.5 8.5L12 4l4.5 4.5'])
export const LogIn = createIcon('LogIn', [
  'M14 3.5h3.5a3 3 0 0 1 3 3v11a3 3 0 0 1-3 3H14M3.5 12h11M10.5 8l4 4-4 4',
])
/**
 * The arrow points right here as in LogIn; what tells the two apart is the side on which the frame
 * stands.
 */
export const LogOut = createIcon('LogOut', [
  'M10 3.5H6.5a3 3 0 0 0-3 3v11a3 3 0 0 0 3 3H10M9.5 12h11M16.5 8l4 4-4 4',
])
export const Share2 = createIcon('Share2', [
  [17.5, 5.75, 2.75],
  [6.5, 12, 2.75],
  [17.5, 18.25, 2.75],
  'M8.9 10.65l6.2-3.55M8.9 13.35l6.2 3.55',
])
export const ExternalLink = createIcon('ExternalLink', [
  'M10.5 5H7a3 3 0 0 0-3 3v9a3 3 0 0 0 3 3h9a3 3 0 0 0 3-3v-3.5M14.5 4H20v5.5M20 4l-8.5 8.5',
])
export const Link2 = createIcon('Link2', [
  'M9.5 7H8a5 5 0 0 0 0 10h1.5M14.5 7H16a5 5 0 0 1 0 10h-1.5M8.5 12h7',
])

export const Play = createIcon('Play', [
  'M6.35 5.6v12.8a1.5 1.5 0 0 0 2.3 1.25l9.9-6.4a1.5 1.5 0 0 0 0-2.5l-9.9-6.4a1.5 1.5 0 0 0-2.3 1.25z',
])
export const Pause = createIcon('Pause', [
  [5.75, 4.5, 4.25, 15, 1.5],
  [14, 4.5, 4.25, 15, 1.5],
])
export const SkipForward = createIcon('SkipForward', [
  'M5 6.1v11.8a1.3 1.3 0 0 0 2 1.1l8.4-5.9a1.3 1.3 0 0 0 0-2.2L7 5a1.3 1.3 0 0 0-2 1.1zM19 5v14',
])
export const Volume2 = createIcon('Volume2', [speaker, 'M15 9.2a4 4 0 0 1 0 5.6M17.8 6.4a8 8 0 0 1 0 11.2'])
export const VolumeX = createIcon('VolumeX', [speaker, 'M15.75 9.5l5 5M20.75 9.5l-5 5'])

export const Undo2 = createIcon('Undo2', ['M9.1 4.5L4.6 9 9.1 13.5M4.6 9H14.1a5.25 5.25 0 0 1 0 10.5h-3.5'])
export const Redo2 = createIcon('Redo2', ['M15 4.5L19.5 9 15 13.5M19.5 9H10a5.25 5.25 0 0 0 0 10.5h3.5'])
/**
 * The arc is drawn clockwise (sweep flag 1) but begins at the arrowhead, so read from tail to head
 * it turns counter-clockwise. RotateCw mirrors it, with x as 24 - x and flag 0.
 */
export const RotateCcw = createIcon('RotateCcw', ['M4 4.5v5h5M4.14 9.5A8.25 8.25 0 1 1 4 14.1'])
export const RotateCw = createIcon('RotateCw', ['M20 4.5v5h-5M19.86 9.5A8.25 8.25 0 1 0 20 14.1'])
export const RefreshCw = createIcon('RefreshCw', [
  'M20 4.5v5h-5M19.86 9.5A8.25 8.25 0 0 0 3.86 10.6M4 19.5v-5h5M4.14 14.5a8.25 8.25 0 0 0 16-1.1',
])
export const RefreshCcw = createIcon('RefreshCcw', [
  'M4 4.5v5h5M4.14 9.5a8.25 8.25 0 0 1 16 1.1M20 19.5v-5h-5M19.86 14.5a8.25 8.25 0 0 1-16-1.1',
])
export const Repeat = createIcon('Repeat', [
  'M16.5 3.5L20 7l-3.5 3.5M20 7H8a4 4 0 0 0-4 4v.5M7.5 13.5L4 17l3.5 3.5M4 17h12a4 4 0 0 0 4-4v-.5',
])
export const Shuffle = createIcon('Shuffle', [
  'M17 4l3 3-3 3M17 14l3 3-3 3M4 17h2.3a4 4 0 0 0 3.3-1.7l4.8-6.6A4 4 0 0 1 17.7 7H20M4 7h2.3a4 4 0 0 1 3.3 1.7l.5.7M13.9 14.6l.5.7a4 4 0 0 0 3.3 1.7H20',
])
export const Move = createIcon('Move', [
  'M12 3v18M3 12h18M9 6l3-3 3 3M9 18l3 3 3-3M6 9l-3 3 3 3M18 9l3 3-3 3',
])
export const Maximize2 = createIcon('Maximize2', ['M14 4h6v6M20 4l-6.5 6.5M10 20H4v-6M4 20l6.5-6.5'])
export const Minimize2 = createIcon('Minimize2', [
  'M19.5 10.5h-6v-6M13.5 10.5L20 4M4.5 13.5h6v6M10.5 13.5L4 20',
])
export const LocateFixed = createIcon('LocateFixed', [
  [12, 12, 6.25],
  [12, 12],
  'M12 3v2.75M12 18.25V21M3 12h2.75M18.25 12H21',
])

const bell =
  'M12 3a6 6 0 0 0-6 6c0 3.7-.8 5.2-1.8 6.4A1 1 0 0 0 5 17h14a1 1 0 0 0 .8-1.6C18.8 14.2 18 12.7 18 9a6 6 0 0 0-6-6zM9.75 19.75a3 3 0 0 0 4.5 0'
export const Bell = createIcon('Bell', [bell])
export const BellOff = createIcon('BellOff', [bell, slash])

const eye: Primitive = 'M3 12c1.8-3.9 5-6.2 9-6.2s7.2 2.3 9 6.2c-1.8 3.9-5 6.2-9 6.2S4.8 15.9 3 12z'
export const Eye = createIcon('Eye', [eye, [12, 12, 2.75]])
export const EyeOff = createIcon('EyeOff', [eye, [12, 12, 2.75], slash])

const pin =
  'M8.5 3.5h7M9.75 3.5v5.25l-2.6 2.9a1.6 1.6 0 0 0-.4 1.05v.8a1 1 0 0 0 1 1h8.5a1 1 0 0 0 1-1v-.8a1.6 1.6 0 0 0-.4-1.05l-2.6-2.9V3.5M12 14.5v6'
export const Pin = createIcon('Pin', [pin])
export const PinOff = createIcon('PinOff', [pin, slash])

export const Lock = createIcon('Lock', [[5, 10.5, 14, 10, 3], 'M8 10.5v-3a4 4 0 0 1 8 0v3M12 14.5v2'])
/**
 * The shaft follows the line x + y = 24, and both teeth start on it, at (18, 6) and (14.5, 9.5).
 */
export const KeyRound = createIcon('KeyRound', [
  [8, 16, 4.5],
  'M11.2 12.8L20 4M18 6l2.25 2.25M14.5 9.5l2.5 2.5',
])

const shield =
  'M12 3.2l6 2.1a1.5 1.5 0 0 1 1 1.4v4.8c0 4.4-2.6 7.5-7 9.3-4.4-1.8-7-4.9-7-9.3V6.7a1.5 1.5 0 0 1 1-1.4z'
export const ShieldCheck = createIcon('ShieldCheck', [shield, 'M8.75 12l2.4 2.4 4.1-4.6'])
export const ShieldAlert = createIcon('ShieldAlert', [shield, 'M12 8v4.5', [12, 15.75]])
