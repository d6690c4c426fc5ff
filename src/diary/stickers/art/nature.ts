import { art, dot, line, shape, shine } from './stickerArt.ts'

const stem = (d: string) => line(d, 'stroke-width="6"') + line(d, 'stroke="#83bf72" stroke-width="2.8"')

const petals = Array.from(
  { length: 5 },
  (_, n) =>
    `<ellipse cx="32" cy="13.5" rx="6.8" ry="8.5" fill="#ffffff" transform="rotate(${n * 72} 32 25)"/>`,
).join('')

export const nature = [
  art(
    'flower',
    'Flower',
    'flower, daisy, spring, bloom',
    stem('M32 36v22') +
      shape('M33 53c1-7 7-10 14-9-.5 7-7 11-14 9z', '#94cf86') +
      petals +
      '<circle cx="32" cy="25" r="6.5" fill="#ffd667"/>',
  ),
  art(
    'tulip',
    'Tulip',
    'tulip, flower, pink, garden',
    stem('M32 34v24') +
      shape('M31 57c-9 0-13.5-6.5-13.5-15C25 43 31 48 31 57z', '#94cf86') +
      shape(
        'M18 11c5 0 8 3 9 6 1-5 3-8 5-10 2 2 4 5 5 10 1-3 4-6 9-6 2.5 13-2 26-14 26S15.5 24 18 11z',
        '#f59ab8',
      ) +
      line('M27 17c-1 4-.5 7 1 10M37 17c1 4 .5 7-1 10', 'stroke="#c65f85"'),
  ),
  art(
    'sprout',
    'Sprout',
    'sprout, grow, seed, plant, habit',
    stem('M32 49V27') +
      shape('M31 30C16 31 9.5 22 9 10c14-1.5 22 6 22 20z', '#94cf86') +
      shape('M33 34c-.5-12 7-19 21.5-18C55 27 46 35 33 34z', '#b5de9b') +
      shape('M10 56c1-8 10-12 22-12s21 4 22 12z', '#a9744f') +
      shine('M14.5 15q5 1 8.5 5', 2),
  ),
  art(
    'pine',
    'Pine tree',
    'tree, forest, pine, walk',
    shape('M28 46h8v12h-8z', '#a9744f') +
      shape('M32 20l21 28.5H11z', '#74b573') +
      shape('M32 6l15.5 24h-31z', '#8fcc84') +
      shine('M28.5 18l-4.5 7'),
  ),
  art(
    'cactus',
    'Cactus',
    'cactus, desert, plant, prickly',
    ['#4f3a30" stroke-width="12', '#86c37c" stroke-width="8']
      .map((stroke) => line('M32 30h12.5V18M32 36H19.5V25', `stroke="${stroke}"`))
      .join('') +
      shape('M24 46V15a8 8 0 0 1 16 0v31z', '#86c37c') +
      line('M29 16v4M35 22v4M29 29v4M35 35v4', 'stroke="#f2f9d8"') +
      shape('M17 43h30l-3 16H20z', '#f2995a') +
      shape('M15 41h34v6H15z', '#f7b07a'),
  ),
  art(
    'mushroom',
    'Mushroom',
    'mushroom, forest, cosy',
    shape('M24 33h16c0 8 2.5 13 2.5 18 0 4.5-4 7-10.5 7s-10.5-2.5-10.5-7c0-5 2.5-10 2.5-18z', '#fff0d4') +
      shape('M7 33C7 18 18 8 32 8s25 10 25 25c0 4-4 5-8 5H15c-4 0-8-1-8-5z', '#e96a64') +
      dot(21, 25, 4.2, '#ffffff') +
      dot(36, 17.5, 4.8, '#ffffff') +
      dot(46.5, 28.5, 3.6, '#ffffff') +
      dot(33, 31, 2.6, '#ffffff'),
  ),
  art(
    'mountain',
    'Mountains',
    'mountain, hike, view, outdoors',
    '<circle cx="48" cy="16" r="7.5" fill="#ffd667"/>' +
      shape('M27 54l16-26 17 26z', '#9db3cb') +
      shape('M4 54L25 14l21 40z', '#7f9abb') +
      shape('M25 14l7.5 14.5-4 3-3.5-3.5-4 4-3.5-3.5z', '#ffffff') +
      shape('M43 28l5.5 8.5-3 1.5-2.5-2-3.5 2-2-2z', '#ffffff', 'stroke-width="1.6"'),
  ),
  art(
    'wave',
    'Waves',
    'sea, wave, beach, water, ocean',
    shape(
      'M6 54V38C8 21 20 11 33 12c11 .8 17 8.5 16 16-1-4-5-6-9-5-6 1.5-6.5 10 1 13 6 2.5 12 1 17-2v20z',
      '#6fabe2',
    ) +
      line('M12 39c2.5-11 10-19 20-20', 'stroke="#ffffff" stroke-width="2.8"') +
      line('M11 47q6-4 11.5 0t11.5 0 11.5 0 8 0', 'stroke="#bfe0f7" stroke-width="2.8"'),
  ),
]
