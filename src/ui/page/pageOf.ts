type Address = { readonly pathname: string; readonly state: unknown }

/**
 * Which page an address shows. One that goes on under another address, because what it shows has got a new id, names in its
 * state the address under which it was opened.
 */
export const pageOf = ({ pathname, state }: Address): string =>
  (state as { readonly openedAs?: string } | null)?.openedAs ?? pathname
