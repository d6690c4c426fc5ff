/** The colours of everything that stands in the room, and of its woodwork. */
export const roomPalette = {
  wood: '#b97f4f',
  woodDark: '#7a4f35',
  woodLight: '#dcb184',
  cream: '#f6ead4',
  sage: '#9cb68d',
  leaf: '#5fa25a',
  leafDark: '#3c7c4b',
  terracotta: '#cf6d4a',
  mustard: '#e6ad3f',
  blue: '#6a95bd',
  plum: '#86597c',
  ink: '#3d3b4a',
  white: '#fdfaf4',
  orange: '#ec9247',
  grey: '#aaa49c',
} as const
