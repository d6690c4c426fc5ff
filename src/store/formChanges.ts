type Values = Readonly<Record<string, string | number | null | undefined>>

/**
 * What was changed in a form since it was opened. Only that is saved: another PC or a partner may have changed the rest
 * meanwhile. Names in one list of `bound` mean something only together, and are saved together.
 */
export function formChanges<Fields extends Values>(
  opened: { readonly [Name in keyof Fields]?: unknown },
  fields: Fields,
  bound: readonly (readonly string[])[] = [],
): Partial<Fields> {
  const isChanged = (name: string) => (fields[name] ?? '') !== (opened[name] ?? '')
  return Object.fromEntries(
    Object.entries(fields).filter(([name]) =>
      (bound.find((names) => names.includes(name)) ?? [name]).some(isChanged),
    ),
  ) as Partial<Fields>
}
