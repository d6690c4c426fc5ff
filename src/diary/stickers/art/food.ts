import { art, dot, line, shape, shine } from './stickerArt.ts'

const chips = [
  [24, 24],
  [38, 21],
  [43, 35],
  [30, 35],
  [25, 45],
]

export const food = [
  art(
    'coffee',
    'Coffee',
    'coffee, tea, drink, cafe',
    line('M24 7q-3.5 4 0 7.5t0 6.5M34 7q-3.5 4 0 7.5t0 6.5', 'stroke-width="2.4"') +
      line('M44.5 31h4a6 6 0 0 1 0 12.5h-5.5', 'stroke-width="2.4"') +
      shape('M13 26h32v13c0 8-5.5 13-12.5 13h-7C18.5 52 13 47 13 39z', '#fff0d4') +
      shape('M13 31h32v6.5H13z', '#a9744f') +
      line('M9 57h40'),
  ),
  art(
    'cake',
    'Cake',
    'cake, birthday, sweet, dessert',
    shape('M32 6c4 4.5 3.5 9 0 9s-4-4.5 0-9z', '#f79a4c') +
      shape('M30 15h4v10h-4z', '#a9d4f5') +
      shape('M10 33c0-5 3-8 8-8h28c5 0 8 3 8 8v19a3 3 0 0 1-3 3H13a3 3 0 0 1-3-3z', '#f7a6bf') +
      shape(
        'M10 33c0-5 3-8 8-8h28c5 0 8 3 8 8v3.5c0 5-7 5-7.5 0-.5 6.5-8 6.5-8.5 0-.5 4.5-7 4.5-7.5 0-.5 7-8 7-8.5 0-.5 5-5.5 5-6 0-.5 4-5.5 4-6 0z',
        '#ffffff',
      ) +
      line('M10.5 47h43', 'stroke="#e4738f" stroke-width="2.4"'),
  ),
  art(
    'apple',
    'Apple',
    'apple, fruit, healthy, snack',
    line('M32 20c0-5 1-8 3.5-11', 'stroke-width="2.8"') +
      shape('M36 14c2-6 8-8 14-6-1.5 6-7.5 9-14 6z', '#94cf86') +
      shape(
        'M32 20c-6-4.5-21-3.5-21 13 0 13 8.5 23 15 23 2.5 0 4-1.2 6-1.2S35.5 56 38 56c6.5 0 15-10 15-23 0-16.5-15-17.5-21-13z',
        '#ee6f69',
      ) +
      shine('M17.5 33q.5-7 6-8.5', 3),
  ),
  art(
    'pizza',
    'Pizza',
    'pizza, dinner, treat, cheese',
    shape('M11 19c14-9.5 28-9.5 42 0L32 57z', '#ffd667') +
      shape(
        'M9 20.5c-1.5-3.5-.5-5.5 2-7 13.5-8 28.5-8 42 0 2.5 1.5 3.5 3.5 2 7-1 2.5-3.5 2.5-5.5 1.5-11.5-6-23.5-6-35 0-2 1-4.5 1-5.5-1.5z',
        '#d9935a',
      ) +
      [
        [25.5, 27],
        [39, 28],
        [32, 40],
      ]
        .map(([x, y]) => `<circle cx="${x}" cy="${y}" r="4" fill="#e4645c" stroke-width="1.5"/>`)
        .join(''),
  ),
  art(
    'icecream',
    'Ice cream',
    'ice cream, dessert, summer, cold',
    shape('M19 31l13 28 13-28z', '#e5ad6b') +
      line('M23.5 40l12.5 11M28 34l12 10M41 38L27.5 50M36 33L24 43', 'stroke="#b97a45" stroke-width="1.5"') +
      shape(
        'M16 33a16 16 0 1 1 32 0c0 4-5 4-6.5 1-1.5 4.5-7 4.5-9.5 1-2.5 3.5-8 3.5-9.5-1C21 37 16 37 16 33z',
        '#f7a6bf',
      ) +
      shine('M22 26q1.5-6 7-7.5', 3),
  ),
  art(
    'cookie',
    'Cookie',
    'cookie, biscuit, sweet, snack',
    '<circle cx="32" cy="32" r="23.5" fill="#e8b36c"/>' +
      chips.map(([x, y]) => dot(x!, y!, 3.7, '#74493a')).join('') +
      shine('M14 29q2-9 9.5-13'),
  ),
  art(
    'soup',
    'Warm bowl',
    'soup, noodles, meal, ramen, bowl',
    line('M22 7q-3.5 4 0 8t0 7M32 7q-3.5 4 0 8t0 7M42 7q-3.5 4 0 8t0 7', 'stroke-width="2.4"') +
      shape('M8 31h48c0 12-7 19-14 22v3H22v-3C15 50 8 43 8 31z', '#fff0d4') +
      shape(
        'M8 31h48c0 2.5-.3 4.5-.8 6.5-4 3.5-8 3.5-11.6 0-4 3.5-8 3.5-11.6 0-4 3.5-8 3.5-11.6 0-4 3.5-8 3.5-11.6 0C8.3 35.5 8 33.5 8 31z',
        '#ffd667',
      ),
  ),
  art(
    'avocado',
    'Avocado',
    'avocado, healthy, green, fruit',
    shape(
      'M32 6c7 0 9 6.5 11 13 2.5 7.5 8 10.5 8 20.5C51 50.5 42.5 58 32 58s-19-7.5-19-18.5c0-10 5.5-13 8-20.5C23 12.5 25 6 32 6z',
      '#7fb86a',
    ) +
      shape(
        'M32 12c4 0 5 5 7 10.5 2.3 6.5 6.5 9.5 6.5 17C45.5 47.5 39.5 52.5 32 52.5S18.5 47.5 18.5 39.5c0-7.5 4.2-10.5 6.5-17C27 17 28 12 32 12z',
        '#eef3b4',
        'stroke="none"',
      ) +
      '<circle cx="32" cy="39.5" r="8" fill="#a06a48"/>' +
      shine('M27.5 38q.8-3 3.5-3.6'),
  ),
]
