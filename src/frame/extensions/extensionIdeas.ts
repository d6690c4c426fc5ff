export type ExtensionSuggestion = { readonly text: string; readonly at: string }

export const MAX_EXTENSION_IDEAS = 20

type Ideas = readonly ExtensionSuggestion[]

/** The newest stands first; the oldest falls off a full list. */
export const withNewIdea = (ideas: Ideas, idea: ExtensionSuggestion): Ideas =>
  [idea, ...ideas].slice(0, MAX_EXTENSION_IDEAS)

export const withoutIdea = (ideas: Ideas, { at }: ExtensionSuggestion): Ideas =>
  ideas.filter((idea) => idea.at !== at)

/** Back in its place by time, unless newer ideas have filled the list since. */
export function withIdeaBack(ideas: Ideas, idea: ExtensionSuggestion): Ideas {
  const all = ideas.some(({ at }) => at === idea.at) ? ideas : [...ideas, idea]
  return all
    .toSorted((one, other) => (one.at < other.at ? 1 : one.at > other.at ? -1 : 0))
    .slice(0, MAX_EXTENSION_IDEAS)
}
