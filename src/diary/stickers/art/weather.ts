import { art, dot, line, shape } from './stickerArt.ts'

const cloud = (fill: string, up = 0) =>
  `<g transform="translate(0 ${-up})">${shape('M18 47a10.5 10.5 0 0 1-1.2-20.9A15.5 15.5 0 0 1 46 24.5 11.5 11.5 0 0 1 46.5 47z', fill)}${line('M21.5 27.5q3-6.5 9.5-7.5', 'stroke="#ffffff" stroke-width="2.8" opacity=".85"')}</g>`

const rays = Array.from({ length: 8 }, (_, n) => {
  const [x, y] = [Math.cos((n * Math.PI) / 4), Math.sin((n * Math.PI) / 4)]
  const at = (r: number) => `${(32 + r * x).toFixed(1)} ${(32 + r * y).toFixed(1)}`
  return `M${at(20.5)}L${at(26.5)}`
}).join('')

const arms = Array.from(
  { length: 6 },
  (_, n) =>
    `<path d="M32 32V8M26 11.5l6 5.5 6-5.5M27 19.5l5 4.5 5-4.5" transform="rotate(${n * 60} 32 32)"/>`,
).join('')

const arc = (r: number, color: string) =>
  line(`M${32 - r} 46a${r} ${r} 0 0 1 ${2 * r} 0`, `stroke="${color}" stroke-width="5" stroke-linecap="butt"`)

export const weather = [
  art(
    'sun',
    'Sunny',
    'sun, warm, day',
    line(rays, 'stroke="#4f3a30" stroke-width="7"') +
      line(rays, 'stroke="#f7a24c" stroke-width="3.6"') +
      '<circle cx="32" cy="32" r="14.5" fill="#ffd667"/>' +
      line('M23.5 30a9 9 0 0 1 6-6.5', 'stroke="#ffffff" stroke-width="2.6" opacity=".8"'),
  ),
  art('cloud', 'Cloudy', 'cloud, grey, overcast', cloud('#d3dfec')),
  art(
    'rain',
    'Rainy',
    'rain, wet, drizzle',
    cloud('#b4c4d6', 6) +
      line('M22 47l-3.5 8M33 47l-3.5 8M44 47l-3.5 8', 'stroke="#5a9fdc" stroke-width="3.6"'),
  ),
  art(
    'snow',
    'Snowy',
    'snow, cold, winter',
    `<g fill="none" stroke="#4f3a30" stroke-width="6.5">${arms}</g><g fill="none" stroke="#86c3ee" stroke-width="3">${arms}</g>` +
      dot(32, 32, 3.4, '#ffffff'),
  ),
  art(
    'storm',
    'Stormy',
    'storm, thunder, lightning',
    cloud('#8e9fb6', 6) + shape('M34 36L23.5 49.5h7L27.5 60 40.5 45.5h-7.5L38 36z', '#ffd667'),
  ),
  art(
    'rainbow',
    'Rainbow',
    'rainbow, hope, colour',
    shape('M7 46a25 25 0 0 1 50 0H47M17 46H7', '#ffffff') +
      shape('M7 46a25 25 0 0 1 50 0H39a7 7 0 0 0-14 0z', '#ffffff') +
      arc(22, '#ef7b76') +
      arc(17.5, '#ffd667') +
      arc(13, '#94cf86') +
      arc(8.7, '#7bb5e8') +
      shape('M22 57a5.5 5.5 0 0 1-.5-11 8 8 0 0 1 14.5-2.5 6.8 6.8 0 1 1 6 13.5z', '#ffffff'),
  ),
  art(
    'moon',
    'Night',
    'moon, stars, night',
    shape('M36 8.5A24 24 0 1 0 55.5 41 20.5 20.5 0 0 1 36 8.5z', '#fbe7a1') +
      shape(
        'M50 13c.9 5.2 2.3 6.6 7.5 7.5-5.2.9-6.6 2.3-7.5 7.5-.9-5.2-2.3-6.6-7.5-7.5 5.2-.9 6.6-2.3 7.5-7.5z',
        '#ffd667',
        'stroke-width="1.6"',
      ) +
      '<circle cx="45" cy="33.5" r="1.9" fill="#ffd667" stroke-width="1.2"/>',
  ),
  art(
    'wind',
    'Windy',
    'wind, breeze, air',
    ['#4f3a30" stroke-width="7', '#8cc4ea" stroke-width="3.4']
      .map((stroke) =>
        line(
          'M8 25h29a7 7 0 1 0-6.5-9.5M8 34h39a7.5 7.5 0 1 1-7 10.5M14 43h13a6 6 0 1 1-5.5 8.5',
          `stroke="${stroke}"`,
        ),
      )
      .join(''),
  ),
]
