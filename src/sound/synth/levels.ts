/** Exponential ramps cannot reach zero; this is silence to the ear. */
export const nearSilence = 0.0001

export const dbToGain = (decibels: number): number => 10 ** (decibels / 20)
