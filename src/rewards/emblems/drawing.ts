/** Every drawing of the rewards stands on a grid of 48 units, with this line round it and light from the upper left. */
export const emblemBox = {
  viewBox: '0 0 48 48',
  strokeWidth: 2.2,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
  'aria-hidden': true,
  focusable: false,
} as const
