import { InputRule, PasteRule, type AnyExtension } from '@tiptap/core'

/** Signs with a space inside belong to the sentence, as in "3 * 4 * 5" or "a == b == c". */
const isLoose = (match: readonly (string | undefined)[]) => /^\s|\s$/.test(match.at(-1) ?? '')

/** `*so*`, `**so**`, `~~so~~` and `==so==` mark words that the signs touch, as elsewhere. */
export const touchingSigns = <Extension extends AnyExtension>(mark: Extension): Extension =>
  (mark as AnyExtension).extend({
    addInputRules(this: { parent?: () => InputRule[] }) {
      return (this.parent?.() ?? []).map(
        ({ find, handler }) =>
          new InputRule({ find, handler: (typed) => (isLoose(typed.match) ? null : handler(typed)) }),
      )
    },
    addPasteRules(this: { parent?: () => PasteRule[] }) {
      return (this.parent?.() ?? []).map(
        ({ find, handler }) =>
          new PasteRule({ find, handler: (pasted) => (isLoose(pasted.match) ? undefined : handler(pasted)) }),
      )
    },
  }) as Extension
