/** The one flame of the house: the streak's mark and the badge for a week of showing up. */
export const flame = {
  outer:
    'M25.5 3.5C26 11 37.5 16 37.5 28.5C37.5 37.5 31.5 44.5 24 44.5S10.5 38 10.5 29C10.5 23 13.5 19 16.5 15.5C17 18.5 18 20.5 20 21.5C19.5 14 21 8 25.5 3.5Z',
  inner: 'M24.5 26C25 30 30 32 30 37.5C30 41.5 27.5 44.5 24 44.5S18 41.8 18 38C18 33.5 23 31 24.5 26Z',
} as const
