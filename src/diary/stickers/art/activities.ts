import { art, dot, line, shape, shine } from './stickerArt.ts'

export const activities = [
  art(
    'book',
    'Book',
    'book, read, study, learn',
    shape('M6 16h52v37H6z', '#e58a6b') +
      shape(
        'M32 17c-5-5.5-13-6-22-4.5v35c9-1.5 17-1 22 4.5 5-5.5 13-6 22-4.5v-35c-9-1.5-17-1-22 4.5z',
        '#fff3dc',
      ) +
      line('M32 17v35') +
      line(
        'M16 21q6-.7 10.5 1.5M16 28q6-.7 10.5 1.5M16 35q6-.7 10.5 1.5M48 21q-6-.7-10.5 1.5M48 28q-6-.7-10.5 1.5M48 35q-6-.7-10.5 1.5',
        'stroke="#bfa184"',
      ),
  ),
  art(
    'headphones',
    'Music',
    'music, headphones, listen, song',
    line('M12.5 40V32a19.5 19.5 0 0 1 39 0v8', 'stroke-width="7.5"') +
      line('M12.5 40V32a19.5 19.5 0 0 1 39 0v8', 'stroke="#c9d4e2" stroke-width="3.6"') +
      shape(
        'M9.5 36H17a4 4 0 0 1 4 4v11a4 4 0 0 1-4 4h-2.5a7 7 0 0 1-7-7V38a2 2 0 0 1 2-2zM54.5 36H47a4 4 0 0 0-4 4v11a4 4 0 0 0 4 4h2.5a7 7 0 0 0 7-7V38a2 2 0 0 0-2-2z',
        '#6fabe2',
      ) +
      shine('M12.5 41v6M48 41v6'),
  ),
  art(
    'dumbbell',
    'Workout',
    'gym, exercise, workout, strong',
    '<g transform="rotate(-30 32 32)">' +
      shape('M18 29h28v6H18z', '#c9d1db') +
      shape('M7 26h5v12H7zM52 26h5v12h-5z', '#c9d1db') +
      '<rect x="11" y="19" width="10" height="26" rx="3.5" fill="#f48a76"/><rect x="43" y="19" width="10" height="26" rx="3.5" fill="#f48a76"/>' +
      shine('M14.5 24v8M46.5 24v8') +
      '</g>',
  ),
  art(
    'palette',
    'Art',
    'art, paint, creative, draw',
    shape(
      'M33 9C18 9 7 19 7 32.5S17.5 55 31 55c5 0 6.5-3.5 5-7.5-1.8-5 1.5-8 6-8h7c5 0 8-3.5 8-8.5C57 18 46.5 9 33 9z',
      '#fff0d4',
    ) +
      [
        [19, 27, '#ef7370'],
        [30, 18.5, '#ffd667'],
        [43.5, 22, '#8fcc84'],
        [19, 39.5, '#6fabe2'],
      ]
        .map(([x, y, fill]) => `<circle cx="${x}" cy="${y}" r="4.6" fill="${fill}" stroke-width="1.5"/>`)
        .join(''),
  ),
  art(
    'laptop',
    'Work',
    'laptop, work, computer, code',
    '<rect x="11" y="12" width="42" height="31" rx="4" fill="#aeb9c7"/><rect x="15.5" y="16.5" width="33" height="22" rx="1.5" fill="#ffffff" stroke-width="1.5"/>' +
      line('M20.5 23h14M20.5 28h21M20.5 33h9', 'stroke="#6fabe2" stroke-width="2.6"') +
      shape('M5 45.5h54c0 4-2.5 7-6 7H11c-3.5 0-6-3-6-7z', '#cfd7e1') +
      line('M27 46q5 3.5 10 0', 'stroke-width="1.6"'),
  ),
  art(
    'camera',
    'Photo',
    'camera, photo, picture, memory',
    shape(
      'M20 17l4-6h16l4 6h8a5 5 0 0 1 5 5v25a5 5 0 0 1-5 5H12a5 5 0 0 1-5-5V22a5 5 0 0 1 5-5z',
      '#c8b6ee',
    ) +
      '<circle cx="32" cy="33.5" r="12.5" fill="#ffffff"/><circle cx="32" cy="33.5" r="7.5" fill="#6fabe2"/>' +
      shine('M28 33q.5-3.5 3.5-4') +
      dot(49.5, 24, 2.2, '#ffd667'),
  ),
  art(
    'controller',
    'Play',
    'game, play, fun, controller',
    shape(
      'M20 18h24c10 0 14 12 14.5 23 .3 6.5-2 9.5-5.5 9.5-6 0-7-9.5-12-9.5H23c-5 0-6 9.5-12 9.5-3.5 0-5.8-3-5.5-9.5C6 30 10 18 20 18z',
      '#a890e4',
    ) +
      shape('M19 24h4.5v4H28v4.5h-4.5v4H19v-4h-4.5V28H19z', '#fff3dc', 'stroke-width="1.5"') +
      '<circle cx="41" cy="33.5" r="3.3" fill="#ffd667" stroke-width="1.5"/><circle cx="47.5" cy="26.5" r="3.3" fill="#ef7370" stroke-width="1.5"/>',
  ),
  art(
    'plane',
    'Travel',
    'travel, trip, plane, holiday',
    shape('M57 8L7 30l14 7z', '#d8edfb') +
      shape('M57 8L21 37v16l8.5-10z', '#9ccbee') +
      shape('M57 8L29.5 42.5 46 51z', '#c3e2f7') +
      line('M10 45q-2 4 1 8M15 52q-1 3 1 6', 'stroke-dasharray="1 4"'),
  ),
]
