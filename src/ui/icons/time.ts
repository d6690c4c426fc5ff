import { createIcon } from './createIcon.tsx'
import { ring, slash } from './shapes.ts'

const calendar =
  'M7 5h10a3 3 0 0 1 3 3v9.5a3 3 0 0 1-3 3H7a3 3 0 0 1-3-3V8a3 3 0 0 1 3-3zM4 9.25h16M8.5 3v3.5M15.5 3v3.5'
export const Calendar = createIcon('Calendar', [calendar])
export const CalendarDays = createIcon('CalendarDays', [
  calendar,
  [8, 13],
  [12, 13],
  [16, 13],
  [8, 16.75],
  [12, 16.75],
])
export const CalendarCheck = createIcon('CalendarCheck', [calendar, 'M8.9 14.9l2.2 2.2 4-4.2'])
export const CalendarClock = createIcon('CalendarClock', [calendar, [12, 14.9, 3.3], 'M12 13.4v1.5h1'])
export const CalendarPlus = createIcon('CalendarPlus', [calendar, 'M12 12.4v5M9.5 14.9h5'])
export const CalendarX = createIcon('CalendarX', [calendar, 'M10.1 13l3.8 3.8M13.9 13l-3.8 3.8'])
export const Clock = createIcon('Clock', [ring, 'M12 7v5l3.25 2'])
export const Timer = createIcon('Timer', [[12, 13.25, 7.5], 'M9.5 3h5M12 3v2.75M12 13.25l2.75-2.75'])
export const Hourglass = createIcon('Hourglass', [
  'M6 3.5h12M6 20.5h12M7.5 3.5V7c0 2.2 4.5 3.2 4.5 5s-4.5 2.8-4.5 5v3.5M16.5 3.5V7c0 2.2-4.5 3.2-4.5 5s4.5 2.8 4.5 5v3.5',
])

export const Moon = createIcon('Moon', ['M20 14.2A8.5 8.5 0 1 1 9.8 4 6.8 6.8 0 0 0 20 14.2z'])
export const Sun = createIcon('Sun', [
  [12, 12, 4],
  'M12 3v1.75M18.36 5.64l-1.24 1.24M21 12h-1.75M18.36 18.36l-1.24-1.24M12 21v-1.75M5.64 18.36l1.24-1.24M3 12h1.75M5.64 5.64l1.24 1.24',
])
const horizon = 'M3 16.5h18M7 20.5h10M7 16.5a5 5 0 0 1 10 0M4.9 9.4l1.4 1.4M19.1 9.4l-1.4 1.4'
export const Sunrise = createIcon('Sunrise', [horizon, 'M12 8.5V3M9.5 5.5L12 3l2.5 2.5'])
export const Sunset = createIcon('Sunset', [horizon, 'M12 3v5.5M9.5 6L12 8.5 14.5 6'])
const cloud = 'M7.25 18.4a4.5 4.5 0 0 1-.7-8.95 5.75 5.75 0 0 1 11.1 1A4 4 0 0 1 16.75 18.4z'
export const Cloud = createIcon('Cloud', [cloud])
export const CloudOff = createIcon('CloudOff', [cloud, slash])
export const CloudSun = createIcon('CloudSun', [
  'M10.25 20.25a3.6 3.6 0 0 1-.5-7.15 4.6 4.6 0 0 1 8.9 1 3.1 3.1 0 0 1-.9 6.15zM7 11.6a3.25 3.25 0 1 1 5.16-3.96M9.5 3.5v-.75M3.5 9.5h-.75M5.26 5.26l-.53-.53M13.74 5.26l.53-.53',
])
export const CloudRain = createIcon('CloudRain', [
  'M7.5 15.5a4 4 0 0 1-.6-7.95 5.5 5.5 0 0 1 10.6.8 3.6 3.6 0 0 1-.5 7.15zM8.5 18.5l-1 2M12.5 18.5l-1 2M16.5 18.5l-1 2',
])
const waves = 'M8.46 14.96a5 5 0 0 1 7.08 0M5.46 11.96a9.25 9.25 0 0 1 13.08 0M2.8 9.3a13 13 0 0 1 18.4 0'
export const Wifi = createIcon('Wifi', [waves, [12, 18.5]])
export const WifiOff = createIcon('WifiOff', [waves, [12, 18.5], slash])
export const Snowflake = createIcon('Snowflake', [
  'M12 3v18M19.79 7.5L4.21 16.5M19.79 16.5L4.21 7.5M9.97 4.55L12 6L14.03 4.55M17.44 6.51L17.2 9L19.47 10.03M19.47 13.97L17.2 15L17.44 17.49M14.03 19.45L12 18L9.97 19.45M6.56 17.49L6.8 15L4.53 13.97M4.53 10.03L6.8 9L6.56 6.51',
])
export const Wind = createIcon('Wind', [
  'M3 9h7.5a2.75 2.75 0 1 0-2.6-3.65M3 13h14.75a3.25 3.25 0 1 0-3.05-4.35M6 17h7.25a2 2 0 1 1-1.9 2.6',
])
export const Waves = createIcon('Waves', [
  'M3 7q2.25-3 4.5 0t4.5 0 4.5 0 4.5 0M3 12q2.25-3 4.5 0t4.5 0 4.5 0 4.5 0M3 17q2.25-3 4.5 0t4.5 0 4.5 0 4.5 0',
])
