import { fnv1a } from '@/random/seeded.ts'

const corner = (x: number, z: number): number => fnv1a(`${x} ${z}`) / 2 ** 32
const eased = (share: number): number => share * share * (3 - 2 * share)

/** Soft hills between 0 and 1, a unit apart; the same at the same place for ever. */
export function noise(x: number, z: number): number {
  const [left, near] = [Math.floor(x), Math.floor(z)]
  const [right, far] = [eased(x - left), eased(z - near)]
  const front = corner(left, near) * (1 - right) + corner(left + 1, near) * right
  const back = corner(left, near + 1) * (1 - right) + corner(left + 1, near + 1) * right
  return front * (1 - far) + back * far
}
