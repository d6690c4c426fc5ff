import type { ReactNode } from 'react'
import {
  accent,
  accentLine,
  faint,
  gleam,
  glossy,
  lettering,
  lit,
  litLine,
  shade,
  shadeLine,
  soft,
} from './tones.ts'

/** Tools, plans and what goes on in the head. */
export const mindDrawings: Readonly<Record<number, ReactNode>> = {
  /** Target with an arrow */
  1: (
    <>
      <circle cx="296" cy="104" r="62" {...faint} />
      <circle cx="296" cy="104" r="44" {...soft} />
      <circle cx="296" cy="104" r="27" {...lit} />
      <circle cx="296" cy="104" r="12" {...accent} />
      <path d="M296 104L348 52" {...litLine} strokeWidth="6" />
      <path d="M344 56V36L360 22V40H378L364 56Z" {...lit} />
    </>
  ),
  /** Phone that is put to rest */
  4: (
    <>
      <rect x="258" y="32" width="78" height="136" rx="16" {...lit} />

      <rect x="270" y="54" width="22" height="22" rx="6" {...shade} />
      <rect x="302" y="54" width="22" height="22" rx="6" {...accent} />
      <rect x="270" y="86" width="22" height="22" rx="6" {...shade} />
      <rect x="302" y="86" width="22" height="22" rx="6" {...shade} />
      <rect x="270" y="118" width="22" height="22" rx="6" {...shade} />
      <circle cx="338" cy="142" r="25" {...accent} stroke="white" strokeWidth="6" />
      <path d="M329 133L347 151M347 133L329 151" {...litLine} strokeWidth="6" />
    </>
  ),
  /** Kitchen timer */
  5: (
    <>
      <path d="M300 56C300 48 303 42 309 37" {...litLine} strokeWidth="7" />
      <ellipse cx="300" cy="108" rx="60" ry="54" {...lit} />
      <path d="M346 73A60 54 0 0 1 262 150A66 60 0 0 0 346 73Z" {...shade} />
      {Array.from({ length: 12 }, (_, hour) => (
        <path
          key={hour}
          d="M300 81V87"
          transform={`rotate(${hour * 30} 300 115)`}
          {...shadeLine}
          strokeWidth="4"
        />
      ))}
      <path d="M300 115V97M300 115L313 122" {...accentLine} strokeWidth="6" />
      <path
        d="M300 54C288 52 274 56 266 66C278 72 288 70 294 65L300 77L306 65C312 70 322 72 334 66C326 56 312 52 300 54Z"
        {...accent}
      />
    </>
  ),
  /** A plain answer */
  8: (
    <>
      <rect x="294" y="34" width="80" height="62" rx="22" {...faint} />
      <path
        d="M246 54H324A26 26 0 0 1 350 80V110A26 26 0 0 1 324 136H280L256 158V136H246A26 26 0 0 1 220 110V80A26 26 0 0 1 246 54Z"
        {...lit}
      />
      <text {...lettering} x="285" y="110" fontSize="42">
        No.
      </text>
    </>
  ),
  /** Stopwatch */
  11: (
    <>
      <path d="M300 50V36M286 33H314M346 62L354 54" {...litLine} strokeWidth="9" />
      <circle cx="300" cy="108" r="58" {...lit} />
      <path d="M344 70A58 58 0 0 1 262 152A64 64 0 0 0 344 70Z" {...shade} />
      <path d="M300 104V62A46 46 0 0 1 340 85Z" {...accent} />
      <text {...lettering} x="298" y="146" fontSize="34">
        2′
      </text>
    </>
  ),
  /** Notebook and pen */
  13: (
    <>
      <path d="M300 62C280 50 252 48 228 54V146C252 140 280 142 300 154Z" {...lit} />
      <path d="M300 62C320 50 348 48 372 54V146C348 140 320 142 300 154Z" {...soft} />
      <path
        d="M244 76C258 74 272 76 284 80M244 94C258 92 272 94 284 98M244 112C258 110 272 112 284 116"
        {...shadeLine}
        strokeWidth="5"
      />
      <path d="M318 118L326 96L366 34a8 8 0 0 1 14 9L340 105Z" {...lit} />
      <path d="M318 118L322 107L329 112Z" {...accent} />
    </>
  ),
  /** Book with a ribbon */
  17: (
    <>
      <path d="M300 66C278 48 246 46 220 54V144C246 136 278 138 300 154Z" {...lit} />
      <path d="M300 66C322 48 354 46 380 54V144C354 136 322 138 300 154Z" {...soft} />
      <path
        d="M236 76C252 73 268 75 284 82M236 95C252 92 268 94 284 101M236 114C252 111 268 113 284 120"
        {...shadeLine}
        strokeWidth="5"
      />
      <path d="M340 49L360 50V102L350 93L340 102Z" {...accent} />
    </>
  ),
  /** Headphones with a note */
  18: (
    <>
      <path d="M244 118V102A56 56 0 0 1 356 102V118" {...litLine} strokeWidth="10" />
      <rect x="232" y="104" width="28" height="48" rx="12" {...lit} />
      <rect x="340" y="104" width="28" height="48" rx="12" {...lit} />
      <path
        d="M252 106a10 10 0 0 1 8 10v24a10 10 0 0 1-8 10ZM348 106a10 10 0 0 0-8 10v24a10 10 0 0 0 8 10Z"
        {...accent}
      />
      <path d="M292 132V92L316 86V126" {...litLine} strokeWidth="6" />
      <ellipse cx="285" cy="133" rx="10" ry="8" {...lit} />
      <ellipse cx="309" cy="127" rx="10" ry="8" {...lit} />
    </>
  ),
  /** The way up */
  19: (
    <>
      <path d="M206 156L250 92a8 8 0 0 1 13 0L306 156Z" {...faint} />
      <path d="M248 156L309 66a8 8 0 0 1 13 0L384 156Z" {...lit} />
      <path d="M318 63a8 8 0 0 1 4 3L384 156H336Z" {...shade} />
      <path d="M315 62V26" {...litLine} strokeWidth="5" />
      <path d="M317 27L344 36L317 46Z" {...lit} />
      <path
        d="M282 148C300 140 320 138 314 124C308 112 298 108 314 88"
        {...accentLine}
        strokeWidth="5"
        strokeDasharray="0.1 10"
      />
    </>
  ),
  /** A full heart */
  20: (
    <>
      <path
        d="M296 152C262 128 238 106 238 80A30 30 0 0 1 296 68A30 30 0 0 1 354 80C354 106 330 128 296 152Z"
        {...glossy}
      />
      <path
        d="M342 58A30 30 0 0 1 354 80C354 106 330 128 296 152C290 148 284 143 279 139C322 128 348 96 342 58Z"
        {...shade}
      />
      <path d="M254 88C252 76 258 69 267 67" {...gleam} strokeWidth="9" />
      {['translate(366 40) scale(1.2)', 'translate(226 138)', 'translate(364 128) scale(0.8)'].map(
        (place) => (
          <path
            key={place}
            d="M0 -13C2 -4 4 -2 13 0C4 2 2 4 0 13C-2 4 -4 2 -13 0C-4 -2 -2 -4 0 -13Z"
            transform={place}
            {...lit}
          />
        ),
      )}
    </>
  ),
}
