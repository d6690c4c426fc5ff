import { art, dot, line, shape, shine } from './stickerArt.ts'

const star = Array.from({ length: 10 }, (_, k) => {
  const angle = ((-90 + k * 36) * Math.PI) / 180
  const radius = k % 2 === 0 ? 25 : 0.45 * 25
  return `${(32 + radius * Math.cos(angle)).toFixed(1)} ${(33 + radius * Math.sin(angle)).toFixed(1)}`
}).join('L')

/** Four points around a centre. */
function sparkle(x: number, y: number, r: number, fill: string): string {
  const s = r * 0.16
  const m = r - s
  return shape(
    `M${x} ${y - r}q${s} ${m} ${r} ${r}q${-m} ${s} ${-r} ${r}q${-s} ${-m} ${-r} ${-r}q${m} ${-s} ${r} ${-r}z`,
    fill,
  )
}

export const doodles = [
  art(
    'heart',
    'Heart',
    'heart, love, care',
    shape(
      'M32 55C16 44 7 35 7 23.5 7 15 13 10 19.5 10 25 10 29.5 13 32 18c2.5-5 7-8 12.5-8C51 10 57 15 57 23.5 57 35 48 44 32 55z',
      '#f0728c',
    ) + shine('M14 25q-.5-7 5.5-8.5', 3.2),
  ),
  art('star', 'Star', 'star, win, favourite', shape(`M${star}z`, '#ffd667') + shine('M27 23l2.5-5')),
  art(
    'sparkles',
    'Sparkles',
    'sparkle, magic, shine, new',
    sparkle(27, 35, 22, '#ffd667') + sparkle(50, 15, 9.5, '#f7a6bf') + sparkle(51, 50, 8, '#a9d9f7'),
  ),
  art(
    'crown',
    'Crown',
    'crown, queen, king, best, achievement',
    shape('M10 48L6 20l14 10L32 11l12 19 14-10-4 28z', '#ffd667') +
      shape('M10 46h44v8H10z', '#f7b64f') +
      '<circle cx="32" cy="37" r="4" fill="#ef7370" stroke-width="1.5"/><circle cx="19.5" cy="39" r="3" fill="#6fabe2" stroke-width="1.5"/><circle cx="44.5" cy="39" r="3" fill="#8fcc84" stroke-width="1.5"/>',
  ),
  art(
    'idea',
    'Idea',
    'idea, bulb, think, insight',
    shape(
      'M32 6c11 0 18 8 18 17.5 0 7-4 10.5-6.5 14.5-1.5 2.5-1.5 4-1.5 6H22c0-2 0-3.5-1.5-6C18 34 14 30.5 14 23.5 14 14 21 6 32 6z',
      '#ffd667',
    ) +
      line('M29 43l-3.5-15 4 3 2.5-3 2.5 3 4-3L35 43', 'stroke="#c07a2f"') +
      shape('M23 44h18v8c0 4-4 6-9 6s-9-2-9-6z', '#bcc6d2') +
      line('M23.5 50.5h17') +
      shine('M19.5 22q1-7 7-9.5'),
  ),
  art(
    'balloon',
    'Balloon',
    'balloon, party, celebrate, birthday',
    line('M32 46c-5 5 5 7 0 14') +
      shape('M32 5c11 0 18 8 18 18 0 11-9 20-18 20s-18-9-18-20C14 13 21 5 32 5z', '#f590ae') +
      shape('M32 42l4 6h-8z', '#f590ae') +
      shine('M20 22q1-7 7-10', 3.2),
  ),
  art(
    'cat',
    'Cat',
    'cat, pet, cute, animal',
    shape(
      'M12 8l13 9c4.5-1.2 9.5-1.2 14 0l13-9c2.5 8 3 16 1.5 22 4 14-7 26-21.5 26S6.5 44 10.5 30C9 24 9.5 16 12 8z',
      '#f7ab62',
    ) +
      shape(
        'M15.5 14.5l6 4.5c-2.5 1.2-4.5 3-6 5zM48.5 14.5l-6 4.5c2.5 1.2 4.5 3 6 5z',
        '#f9c2c8',
        'stroke="none"',
      ) +
      dot(23.5, 33.5, 2.6) +
      dot(40.5, 33.5, 2.6) +
      shape('M29 38.5h6L32 42z', '#f0728c', 'stroke-width="1.5"') +
      line('M32 42c0 4-5.5 5.5-7.5 2.5M32 42c0 4 5.5 5.5 7.5 2.5') +
      line('M5 36l10 2M5 44l10-1.5M59 36l-10 2M59 44l-10-1.5', 'stroke-width="1.7"'),
  ),
  art(
    'gift',
    'Gift',
    'gift, present, surprise, kind',
    shape('M11 30h42v25a2 2 0 0 1-2 2H13a2 2 0 0 1-2-2z', '#a6d5f5') +
      shape('M27.5 30h9v27h-9z', '#f590ae') +
      shape('M8 20h48v11H8z', '#c3e4fa') +
      shape('M27.5 20h9v11h-9z', '#f590ae') +
      shape('M32 20c-3-9-9-13-13.5-11S17 20 32 20zM32 20c3-9 9-13 13.5-11S47 20 32 20z', '#f7a6bf'),
  ),
]
