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
  softLine,
} from './tones.ts'

/** Rest, food, movement and the rooms we live in. */
export const bodyDrawings: Readonly<Record<number, ReactNode>> = {
  /** Lotus over two ripples */
  2: (
    <>
      <ellipse cx="300" cy="146" rx="70" ry="11" {...softLine} strokeWidth="4" />
      <ellipse cx="300" cy="146" rx="42" ry="6" {...softLine} strokeWidth="4" />
      {[-68, 68, -35, 35].map((turn) => (
        <path
          key={turn}
          d="M300 140C270 112 276 74 300 54C324 74 330 112 300 140Z"
          transform={`rotate(${turn} 300 140)`}
          {...(Math.abs(turn) > 50 ? faint : soft)}
        />
      ))}
      <path d="M300 140C266 110 274 68 300 44C326 68 334 110 300 140Z" {...lit} />
      <path d="M300 140C334 110 326 68 300 44C312 76 312 108 300 140Z" {...shade} />
      <circle cx="300" cy="122" r="7" {...accent} />
    </>
  ),
  /** Moon, four stars and a sleeper's breath */
  3: (
    <>
      <path d="M304 40A62 62 0 1 0 352 130A52 52 0 0 1 304 40Z" {...lit} />
      <path d="M352 130A62 62 0 0 1 252 146A66 66 0 0 0 352 130Z" {...shade} />
      <circle cx="270" cy="104" r="7" {...shade} />
      <circle cx="287" cy="128" r="4.5" {...shade} />
      <circle cx="226" cy="52" r="3.5" {...soft} />
      <circle cx="216" cy="130" r="2.5" {...soft} />
      <circle cx="374" cy="96" r="3" {...soft} />
      <circle cx="262" cy="28" r="2.5" {...soft} />
      <text {...lettering} {...lit} y="104">
        <tspan x="318" fontSize="18">
          z
        </tspan>
        <tspan x="337" dy="-18" fontSize="25">
          {' '}
          z
        </tspan>
        <tspan x="361" dy="-22" fontSize="33">
          {' '}
          z
        </tspan>
      </text>
    </>
  ),
  /** House */
  6: (
    <>
      <path d="M330 56V42a4 4 0 0 1 4-4h10a4 4 0 0 1 4 4v34Z" {...soft} />
      <path d="M250 92L300 52L350 92V148a8 8 0 0 1-8 8H258a8 8 0 0 1-8-8Z" {...lit} />
      <path d="M324 71L350 92V148a8 8 0 0 1-8 8H324Z" {...shade} />
      <path d="M236 98L300 46L364 98" {...litLine} strokeWidth="11" />
      <path d="M288 156V126a12 12 0 0 1 24 0v30Z" {...accent} />
      <rect x="262" y="104" width="16" height="16" rx="4" {...accent} />
      <rect x="322" y="104" width="16" height="16" rx="4" {...accent} />
      <path d="M222 157H378" {...softLine} strokeWidth="5" />
    </>
  ),
  /** Apple */
  7: (
    <>
      <path
        d="M300 74C284 58 246 62 244 100C242 134 264 162 284 160C292 159 294 156 300 156C306 156 308 159 316 160C336 162 358 134 356 100C354 62 316 58 300 74Z"
        {...glossy}
      />
      <path
        d="M338 66C352 72 356 86 356 100C358 134 336 162 316 160C308 159 306 156 300 156C334 150 348 104 338 66Z"
        {...shade}
      />
      <path d="M260 106C259 92 266 82 277 80" {...gleam} strokeWidth="9" />
      <path d="M300 74C300 62 303 52 310 44" {...litLine} strokeWidth="6" />
      <path d="M312 54C318 34 338 32 350 36C346 52 330 60 312 54Z" {...soft} />
    </>
  ),
  /** Sun on the horizon */
  9: (
    <>
      <path d="M258 134A42 42 0 0 1 342 134Z" {...lit} />
      <path d="M326 101A42 42 0 0 1 342 134H318A60 60 0 0 0 326 101Z" {...shade} />
      {Array.from({ length: 9 }, (_, ray) => (
        <path
          key={ray}
          d={ray % 2 ? 'M244 134H230' : 'M244 134H222'}
          transform={`rotate(${ray * 22.5} 300 134)`}
          {...litLine}
          strokeWidth="6"
        />
      ))}
      <path d="M226 148H374M256 162H344" {...softLine} strokeWidth="5" />
    </>
  ),
  /** Battery with little left */
  10: (
    <>
      <rect x="230" y="64" width="128" height="74" rx="18" {...lit} />
      <rect x="362" y="86" width="10" height="30" rx="5" {...soft} />
      <rect x="242" y="76" width="30" height="50" rx="8" {...accent} />
      <rect x="279" y="76" width="30" height="50" rx="8" {...shade} />
      <rect x="316" y="76" width="30" height="50" rx="8" {...shade} />
      <path
        d="M318 50L290 106H310L300 152L334 92H313Z"
        {...accent}
        stroke="white"
        strokeWidth="6"
        strokeLinejoin="round"
        paintOrder="stroke"
      />
    </>
  ),
  /** Drop over a ripple */
  12: (
    <>
      <ellipse cx="300" cy="156" rx="62" ry="9" {...softLine} strokeWidth="4" />
      <path d="M300 34C316 62 344 84 344 112A44 44 0 0 1 256 112C256 84 284 62 300 34Z" {...glossy} />
      <path d="M336 88C341 96 344 104 344 112A44 44 0 0 1 268 142C306 150 338 124 336 88Z" {...shade} />
      <path d="M271 106C273 96 280 86 288 76" {...gleam} strokeWidth="9" />
    </>
  ),
  /** Dumbbell over a pulse */
  14: (
    <>
      <path d="M226 146H264L274 128L290 164L304 136L312 146H374" {...softLine} strokeWidth="5" />
      <g transform="rotate(-18 300 84)">
        <rect x="262" y="77" width="76" height="14" rx="5" {...soft} />
        <rect x="244" y="50" width="22" height="68" rx="9" {...lit} />
        <rect x="334" y="50" width="22" height="68" rx="9" {...lit} />
        <rect x="228" y="62" width="13" height="44" rx="6" {...lit} />
        <rect x="359" y="62" width="13" height="44" rx="6" {...lit} />
        <path
          d="M257 50a9 9 0 0 1 9 9v50a9 9 0 0 1-9 9ZM347 50a9 9 0 0 1 9 9v50a9 9 0 0 1-9 9Z"
          {...accent}
        />
      </g>
    </>
  ),
  /** Desk with a lamp and a plant */
  15: (
    <>
      <path d="M220 150H380" {...litLine} strokeWidth="7" />
      <path d="M303 124H319L323 147H299Z" {...soft} />
      <rect x="272" y="58" width="78" height="66" rx="10" {...lit} />
      <path d="M286 78H316M286 92H334" {...shadeLine} strokeWidth="6" />
      <path d="M286 106H304" {...accentLine} strokeWidth="6" />
      <path d="M229 146V92Q229 74 246 74" {...litLine} strokeWidth="5" />
      <path d="M235 90A14 15 0 0 1 263 90Z" {...lit} />
      <path
        d="M362 122C352 112 352 94 358 84C370 92 372 110 366 122ZM368 122C368 106 378 96 390 94C392 108 382 120 368 122Z"
        {...soft}
      />
      <path d="M354 122H382L378 144a4 4 0 0 1-4 3H362a4 4 0 0 1-4-3Z" {...lit} />
    </>
  ),
  /** Cup */
  16: (
    <>
      <path
        d="M270 68C262 58 278 52 270 40M296 68C288 56 304 48 296 34M322 68C314 58 330 52 322 40"
        {...softLine}
        strokeWidth="6"
      />
      <path d="M344 94H352A17 17 0 0 1 352 128H338" {...litLine} strokeWidth="9" />
      <path d="M246 82H346V116A36 36 0 0 1 310 152H282A36 36 0 0 1 246 116Z" {...lit} />
      <path d="M326 82H346V116A36 36 0 0 1 310 152H290A40 40 0 0 0 326 112Z" {...shade} />
      <path d="M246 96H346V104H246Z" {...accent} />
      <path d="M236 161H360" {...softLine} strokeWidth="7" />
    </>
  ),
}
