import { expect, test } from 'vitest'
import {
  accentPresets,
  clampAccentLuminance,
  hexToRgb,
  inkOn,
  relativeLuminance,
  resolveAccent,
} from './accents.ts'

test.each([
  ['#4988c4', '#4988C4', false],
  ['#ffffff', '#8F8F8F', true],
  ['#000000', '#707070', true],
  ['#fff', '#E0572F', true],
])('custom accent %s becomes %s', (color, hex, adjusted) => {
  expect(clampAccentLuminance(color)).toEqual({ hex, adjusted })
})

test('every colour of the cube ends up readable on both themes', () => {
  const steps = ['00', '33', '66', '99', 'cc', 'ff']
  const colors = steps.flatMap((r) => steps.flatMap((g) => steps.map((b) => `#${r}${g}${b}`)))
  const outside = colors.filter((color) => {
    const luminance = relativeLuminance(clampAccentLuminance(color).hex)
    return luminance < 0.14 || luminance > 0.3
  })
  expect(outside).toEqual([])
})

test('an unknown preset gives the first one; a custom accent brings its own second colour', () => {
  expect(resolveAccent('sunset', '#4988C4').primary).toBe('#E0572F')
  expect(resolveAccent('custom', '#4988C4')).toEqual({
    primary: '#4988C4',
    secondary: '#71a2d1',
    rgb: [73, 136, 196],
  })
})

test('ink on a swatch of any preset reaches 4.5 : 1', () => {
  for (const { primary } of accentPresets) {
    const [light, dark] = [relativeLuminance(primary), relativeLuminance(inkOn(primary))].toSorted(
      (a, b) => b - a,
    )
    expect((light! + 0.05) / (dark! + 0.05)).toBeGreaterThanOrEqual(4.5)
  }
  expect(hexToRgb('#4988C4')).toEqual([73, 136, 196])
})
