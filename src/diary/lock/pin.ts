const most = 8
const least = 4

/** What a PIN field keeps of what was typed. */
export const pinDigits = (typed: string): string => typed.replace(/\D/g, '').slice(0, most)

export const isPin = (pin: string): boolean => pin.length >= least

/** What stands against a new PIN, in words; undefined when nothing does. */
export function newPinProblem(
  pin: string,
  repeated: string,
  tooShort = 'Use 4 to 8 digits.',
): string | undefined {
  if (!isPin(pin)) return tooShort
  return pin === repeated ? undefined : "The two PINs don't match."
}
