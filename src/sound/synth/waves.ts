/** A sine and its quieter overtones (by number) in one oscillator, which costs as much as the sine alone. */
export function richSine(graph: BaseAudioContext, overtones: ReadonlyMap<number, number>): PeriodicWave {
  const imag = new Float32Array(Math.max(...overtones.keys()) + 1)
  imag[1] = 1
  for (const [overtone, level] of overtones) imag[overtone]! += level
  return new PeriodicWave(graph, { imag, disableNormalization: true })
}

/** The overtones of a triangle: it gives a low tone an edge that small speakers can play. */
export const triangle = (level: number): ReadonlyMap<number, number> =>
  new Map(
    Array.from({ length: 16 }, (_, index) => {
      const overtone = 2 * index + 1
      const sign = index % 2 === 0 ? 1 : -1
      return [overtone, (sign * level * 8) / (Math.PI * overtone) ** 2]
    }),
  )
