export const leafWordLabels = {
  nice: 'Nice one',
  keep_going: 'Keep going',
  proud: 'Proud of you',
  with_you: 'With you',
} as const
export type LeafWord = keyof typeof leafWordLabels
