/** A rule says no, and the message is the sentence to show. Any other error's text means nothing to the user. */
export class Refusal extends Error {}

export const refusalText = (error: unknown, otherwise: string): string =>
  error instanceof Refusal ? error.message : otherwise
