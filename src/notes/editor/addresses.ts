/** What a text may link to; everything else that is pasted, synced or typed stays plain words. */
export const isSafeAddress = (address: string): boolean => /^(https?:\/\/|mailto:|note:\/\/)/i.test(address)

/** What the user typed as a whole address. */
export const wholeAddress = (typed: string): string =>
  /^([a-z]+:\/\/|mailto:)/i.test(typed) ? typed : `https://${typed}`
