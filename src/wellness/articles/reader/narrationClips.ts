// Written by scripts/narration.

type NarrationClips = {
  readonly voice: string
  /** For each block of an article: its recording, and the length of the text that was read. */
  readonly clips: Readonly<Record<string, readonly (readonly [file: string, length: number])[]>>
}

/** By article, block after block. */
const lengths = {
  1: [18, 324, 249, 34, 96, 110, 149, 24, 141, 114, 157, 146, 22, 425, 21, 119, 57, 97, 130],
  2: [29, 435, 28, 394, 35, 194, 168, 146, 13, 407],
  3: [21, 368, 18, 297, 16, 161, 137, 123, 126, 130, 153, 98, 21, 429],
  4: [23, 433, 25, 424, 23, 173, 195, 138, 34, 407],
  5: [28, 374, 12, 34, 62, 79, 74, 68, 34, 355, 21, 437],
  6: [24, 386, 33, 396, 34, 413, 22, 360, 25, 433],
  7: [14, 473, 24, 125, 101, 123, 84, 106, 26, 467],
  8: [20, 405, 28, 310, 20, 143, 121, 181, 22, 335, 239],
  9: [21, 408, 25, 152, 89, 90, 116, 132, 12, 459],
  10: [15, 425, 19, 140, 187, 200, 18, 427, 16, 450],
  11: [8, 284, 21, 42, 43, 64, 65, 29, 270, 23, 312],
  12: [25, 413, 18, 362, 12, 358, 18, 392],
  13: [17, 420, 18, 107, 140, 86, 103, 21, 476],
  14: [20, 424, 27, 436, 25, 419, 12, 425],
  15: [20, 428, 27, 418, 31, 409, 13, 399],
  16: [16, 667, 23, 621, 16, 568],
  17: [18, 449, 29, 168, 97, 164, 98, 11, 440],
  18: [16, 425, 14, 365, 16, 308, 20, 357],
  19: [25, 475, 18, 375, 21, 439, 21, 418],
  20: [20, 387, 14, 374, 17, 353, 15, 421],
}

export const narrationClips: NarrationClips = {
  voice: 'cmu_us_slt_arctic_hts',
  clips: Object.fromEntries(
    Object.entries(lengths).map(([id, own]) => [
      id,
      own.map((length, block) => [`${id}-${block}.ogg`, length] as const),
    ]),
  ),
}
