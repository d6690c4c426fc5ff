import { art, dot, ink, line, shape } from './stickerArt.ts'

const face = (fill: string) => `<circle cx="32" cy="32" r="24" fill="${fill}"/>`
const eyes = dot(24, 29, 2.3) + dot(40, 29, 2.3)
const blush = (fill = '#f79fb2') =>
  [19, 45]
    .map((x) => `<ellipse cx="${x}" cy="38" rx="4" ry="2.6" fill="${fill}" stroke="none" opacity=".75"/>`)
    .join('')
const smile = line('M25 38q7 7 14 0')
const heartEye = (x: number) =>
  shape(
    `M${x} 33.5c-7-4.5-4.5-9.5-1.6-9 1 .1 1.6 1.2 1.6 1.8 0-.6.6-1.7 1.6-1.8 2.9-.5 5.4 4.5-1.6 9z`,
    '#e4506f',
    'stroke="none"',
  )

export const moods = [
  art(
    'happy',
    'Happy',
    'joy, smile, good',
    face('#ffd667') + eyes + shape('M23 37h18c0 6-4 9.5-9 9.5S23 43 23 37z', '#ffffff') + blush(),
  ),
  art(
    'calm',
    'Calm',
    'peace, relaxed, content',
    face('#a9e2cc') + line('M20 30q4-4.5 8 0M36 30q4-4.5 8 0') + line('M27 39q5 4 10 0') + blush(),
  ),
  art(
    'sad',
    'Sad',
    'low, down, cry',
    face('#a8d3f5') +
      eyes +
      line('M25 43q7-6.5 14 0') +
      shape(
        'M43 35c3 4 4.2 5.7 4.2 7.7a4.2 4.2 0 0 1-8.4 0c0-2 1.2-3.7 4.2-7.7z',
        '#e8f6ff',
        'stroke-width="1.5"',
      ),
  ),
  art(
    'sleepy',
    'Sleepy',
    'tired, rest, zzz',
    face('#cdbcf2') +
      line('M20 30h8M36 30h8') +
      '<ellipse cx="32" cy="41" rx="4" ry="4.6" fill="#ffffff"/>' +
      line('M48 7h9l-9 10h9', 'stroke-width="2.6"'),
  ),
  art(
    'excited',
    'Excited',
    'wow, energy, thrilled',
    face('#fbb264') +
      line('M20 25l6 4-6 4M44 25l-6 4 6 4') +
      shape('M21 37h22c0 7.5-5 11-11 11s-11-3.5-11-11z', '#ffffff') +
      shape('M26.5 45.8c1-3 3-4 5.5-4s4.5 1 5.5 4c-3.3 2.6-7.7 2.6-11 0z', '#f28a9b', 'stroke="none"'),
  ),
  art(
    'loved',
    'Loved',
    'love, heart, adore',
    face('#f9b0c6') + heartEye(23.5) + heartEye(40.5) + smile + blush('#ee7f9c'),
  ),
  art(
    'proud',
    'Proud',
    'confident, win, cool',
    face('#a5d68f') +
      shape('M16.5 25h31v3.5c0 4-2.7 6-6 6s-6-2-6.5-5.5h-6c-.5 3.5-3.2 5.5-6.5 5.5s-6-2-6-6z', ink) +
      line('M20.5 28.5l3-2M39 28.5l3-2', 'stroke="#ffffff" opacity=".6"') +
      line('M25 40q7 6 14 0') +
      shape(
        'M54 4c.8 5 2 6.2 7 7-5 .8-6.2 2-7 7-.8-5-2-6.2-7-7 5-.8 6.2-2 7-7z',
        '#ffd667',
        'stroke-width="1.5"',
      ),
  ),
  art(
    'overwhelmed',
    'Overwhelmed',
    'stress, anxious, worried',
    face('#f79a87') +
      '<circle cx="23.5" cy="28" r="5.5" fill="#ffffff"/><circle cx="40.5" cy="28" r="5.5" fill="#ffffff"/>' +
      dot(23.5, 28.5, 1.7) +
      dot(40.5, 28.5, 1.7) +
      line('M22 42q2.5-4 5 0t5 0 5 0 5 0') +
      shape(
        'M52 12c3.2 4.3 4.5 6.2 4.5 8.3a4.5 4.5 0 0 1-9 0c0-2.1 1.3-4 4.5-8.3z',
        '#dff2ff',
        'stroke-width="1.5"',
      ),
  ),
]
