import { routeLabels } from '../navigation.ts'

type Crumb = {
  readonly label: string
  /** Missing on the current page. */
  readonly to?: string
}

type Titled = { readonly id: string; readonly title: string }
type NamedPages = { readonly goals: readonly Titled[]; readonly habits: readonly Titled[] }

const titleOf = (rows: readonly Titled[], id: string): string | undefined =>
  rows.find((row) => String(row.id) === id)?.title

function pageLabel(section: string, segment: string, { goals, habits }: NamedPages): string {
  switch (section) {
    case '/goals':
      return titleOf(goals, segment) || 'Goal'
    case '/habits':
      return titleOf(habits, segment) || 'Habit'
    case '/momentum':
      return segment.charAt(0).toUpperCase() + segment.slice(1)
    case '/grove':
      return 'Friend'
    default:
      return segment
  }
}

/** The screen, or the section and one page below it. */
export function breadcrumbTrail(pathname: string, pages: NamedPages): Crumb[] {
  const [first = '', second] = pathname.split('/').filter(Boolean)
  const section = `/${first}`
  const label = Object.hasOwn(routeLabels, section) ? routeLabels[section]! : 'Pellmora'
  return second ? [{ label, to: section }, { label: pageLabel(section, second, pages) }] : [{ label }]
}
