/** Marks the page while nobody can see its window: what moves for ever rests then. */
export function restWhileHidden(): void {
  const mark = () => document.documentElement.toggleAttribute('data-win-hidden', document.hidden)
  document.addEventListener('visibilitychange', mark)
  mark()
}
