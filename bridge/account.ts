/** What an address, a password and a code must look like, before anybody is asked. Lengths count UTF-16 units. */

export const MIN_PASSWORD = 8
/** Digits of an e-mailed code. */
export const CODE_LENGTH = 6

export const looksLikeEmail = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim())
