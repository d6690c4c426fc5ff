import { lazy, useState, type ComponentType } from 'react'

/**
 * A component in a module of its own, which needs a loading boundary. Once fetched it is drawn at once: a lazy component
 * always suspends first, and React then shows the boundary's fallback for at least 300 ms.
 */
export function lazyPart<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let known: ComponentType<Props> | null = null
  const fetch = async () => {
    known = await load()
    return { default: known }
  }
  const Later: ComponentType<Props> = lazy(fetch)
  function Part(props: Props) {
    // Kept for as long as it is drawn: another component would begin with an empty state.
    const [Shown] = useState(() => known ?? Later)
    return <Shown {...props} />
  }
  return { Part, fetch }
}
