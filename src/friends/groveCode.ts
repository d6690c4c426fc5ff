import { ALPHABET, CODE_LENGTH } from '@bridge/groveRules.ts'

const prefix = 'PEL'

/**
 * Shapes a code while it is typed. It refuses nothing: what cannot stand in a code falls away, also the prefix that is
 * typed after the one already shown.
 */
export function formatCodeLive(typed: string): string {
  const code = [
    ...typed
      .toUpperCase()
      .replace(/[^0-9A-Z]/g, '')
      .replace(new RegExp(`^(?:${prefix})+`), '')
      .replace(/O/g, '0')
      .replace(/[IL]/g, '1'),
  ]
    .filter((character) => ALPHABET.includes(character))
    .slice(0, CODE_LENGTH)
    .join('')
  if (!code) return ''
  return [prefix, code.slice(0, 4), code.slice(4)].filter(Boolean).join('-')
}
