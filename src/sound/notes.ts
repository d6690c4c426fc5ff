const letters: Readonly<Record<string, number>> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }

const modulo12 = (value: number): number => ((value % 12) + 12) % 12

/** The note that a text such as "F#m9" begins with, and how many characters name it. */
export function parseNoteName(text: string): { readonly pitchClass: number; readonly length: number } | null {
  const match = /^([A-G])([#b]?)/.exec(text)
  if (!match) return null
  const [name, letter = '', accidental] = match
  const shift = accidental === '#' ? 1 : accidental === 'b' ? -1 : 0
  return { pitchClass: modulo12(letters[letter]! + shift), length: name.length }
}

/** A pitch class counted from another one, 0 to 11. */
export const pitchClassAbove = (root: number, semitones: number): number => modulo12(root + semitones)

export const midiToHz = (midi: number): number => 440 * 2 ** ((midi - 69) / 12)

/** Hz of a note name such as "C5" or "F#4"; any other text gives 440. */
export function noteFrequency(name: string): number {
  const match = /^([A-G])([#b]?)(-?\d)$/.exec(name)
  if (!match) return 440
  const [, letter = '', accidental, octave] = match
  const shift = accidental === '#' ? 1 : accidental === 'b' ? -1 : 0
  return midiToHz(12 * (Number(octave) + 1) + letters[letter]! + shift)
}
