import { isRecord } from '@/platform/pageStorage.ts'
import type { Task } from '../task.ts'

/** A list of tasks with its look. Tasks hold only the name. */
export type TaskCategory = {
  readonly name: string
  /** "lucide:" and a name of the icon library, or an emoji. */
  readonly icon: string
  /** 0 to 359; without one the name decides. */
  readonly hue?: number
}

/** Bounds what the user creates; names that tasks bring along may go past it. */
export const maxTaskCategories = 15
/** The window of today's picks goes by this name, so no category may have it. */
export const focusWindowName = "Today's Focus"
export const categoryHueSwatches = [4, 28, 48, 96, 150, 180, 210, 250, 285, 325] as const

export const categoryIconLibrary = [
  { icon: 'Briefcase', label: 'Work', tags: 'job office career' },
  { icon: 'GraduationCap', label: 'Study', tags: 'school learn exam college' },
  { icon: 'BookOpen', label: 'Reading', tags: 'book read library' },
  { icon: 'Home', label: 'Home', tags: 'house chores family' },
  { icon: 'HeartPulse', label: 'Health', tags: 'doctor medical wellness' },
  { icon: 'Dumbbell', label: 'Fitness', tags: 'gym workout exercise' },
  { icon: 'Wallet', label: 'Money', tags: 'finance budget bills' },
  { icon: 'Landmark', label: 'Bank', tags: 'tax finance legal' },
  { icon: 'Users', label: 'People', tags: 'friends team meeting' },
  { icon: 'User', label: 'Personal', tags: 'me self' },
  { icon: 'Palette', label: 'Creative', tags: 'art design draw' },
  { icon: 'PenLine', label: 'Writing', tags: 'blog journal write' },
  { icon: 'Plane', label: 'Travel', tags: 'trip flight holiday' },
  { icon: 'Code', label: 'Code', tags: 'dev programming software' },
  { icon: 'ShoppingCart', label: 'Errands', tags: 'shopping groceries buy' },
  { icon: 'ShoppingBag', label: 'Shopping', tags: 'store buy' },
  { icon: 'Utensils', label: 'Food', tags: 'cook meal recipe' },
  { icon: 'Coffee', label: 'Break', tags: 'cafe rest' },
  { icon: 'Car', label: 'Car', tags: 'drive vehicle commute' },
  { icon: 'Bike', label: 'Outdoors', tags: 'cycle sport ride' },
  { icon: 'Music', label: 'Music', tags: 'sing guitar practice' },
  { icon: 'Camera', label: 'Photo', tags: 'picture' },
  { icon: 'Clapperboard', label: 'Film', tags: 'video movie watch' },
  { icon: 'Gamepad2', label: 'Games', tags: 'play fun' },
  { icon: 'Sprout', label: 'Growth', tags: 'plant garden habit' },
  { icon: 'PawPrint', label: 'Pets', tags: 'dog cat animal' },
  { icon: 'Baby', label: 'Family', tags: 'kids child' },
  { icon: 'Wrench', label: 'Fix', tags: 'repair tools maintenance' },
  { icon: 'Lightbulb', label: 'Ideas', tags: 'think plan' },
  { icon: 'Rocket', label: 'Projects', tags: 'launch startup' },
  { icon: 'Target', label: 'Goals', tags: 'aim focus' },
  { icon: 'CalendarDays', label: 'Events', tags: 'schedule date' },
  { icon: 'Phone', label: 'Calls', tags: 'call contact' },
  { icon: 'Mail', label: 'Email', tags: 'inbox message' },
  { icon: 'Globe', label: 'World', tags: 'language web' },
  { icon: 'Brain', label: 'Mind', tags: 'learn think mental' },
  { icon: 'Star', label: 'Favourite', tags: 'important' },
  { icon: 'Flame', label: 'Urgent', tags: 'hot priority' },
  { icon: 'StickyNote', label: 'General', tags: 'note misc other' },
  { icon: 'Folder', label: 'Folder', tags: 'misc files' },
] as const
export type CategoryIconName = (typeof categoryIconLibrary)[number]['icon']

const iconPrefix = 'lucide:'
const iconNames: ReadonlySet<string> = new Set(categoryIconLibrary.map((entry) => entry.icon))
const isIconName = (name: string): name is CategoryIconName => iconNames.has(name)

/** Emoji that older versions stored as icons. */
const emojiIcons: ReadonlyMap<string, CategoryIconName> = new Map([
  ['📝', 'StickyNote'],
  ['💼', 'Briefcase'],
  ['👤', 'User'],
  ['📚', 'GraduationCap'],
  ['🎯', 'Target'],
  ['📅', 'CalendarDays'],
  ['🛒', 'ShoppingCart'],
  ['💪', 'Dumbbell'],
  ['💰', 'Wallet'],
  ['📁', 'Folder'],
  ['📌', 'Folder'],
  ['🏠', 'Home'],
  ['\u2708\uFE0F', 'Plane'],
  ['💻', 'Code'],
  ['🎨', 'Palette'],
  ['🎵', 'Music'],
])

const nameIcons: ReadonlyMap<string, CategoryIconName> = new Map([
  ['General', 'StickyNote'],
  ['Work', 'Briefcase'],
  ['Personal', 'User'],
  ['Study', 'GraduationCap'],
  ['Goal', 'Target'],
  ['Events', 'CalendarDays'],
  ['Shopping', 'ShoppingCart'],
  ['Health', 'HeartPulse'],
  ['Finance', 'Wallet'],
])

export const toIconRef = (name: CategoryIconName): string => `${iconPrefix}${name}`
export const defaultCategoryIcon = toIconRef('Folder')
export const defaultIconForCategory = (name: string): string => toIconRef(nameIcons.get(name) ?? 'Folder')

export type ResolvedCategoryIcon =
  | { readonly kind: 'icon'; readonly name: CategoryIconName }
  | { readonly kind: 'emoji'; readonly emoji: string }

export function resolveCategoryIcon(reference: string | null | undefined): ResolvedCategoryIcon {
  // The list may come from a backup or another PC.
  const text = typeof reference === 'string' ? reference.trim() : ''
  if (text === '') return { kind: 'icon', name: 'Folder' }
  if (text.startsWith(iconPrefix)) {
    const name = text.slice(iconPrefix.length)
    return { kind: 'icon', name: isIconName(name) ? name : 'Folder' }
  }
  const name = emojiIcons.get(text)
  return name ? { kind: 'icon', name } : { kind: 'emoji', emoji: text }
}

export function hueFromName(name: string): number {
  let hue = 0
  for (const character of name) hue = (hue * 31 + character.codePointAt(0)!) % 360
  return hue
}

export function categoryHue(category?: Partial<TaskCategory> | null, name?: string): number {
  return Number.isFinite(category?.hue) ? category!.hue! : hueFromName(name ?? category?.name ?? '')
}

const isCategory = (entry: unknown): entry is TaskCategory =>
  isRecord(entry) && typeof entry.name === 'string'

export const soundCategories = (stored: unknown): TaskCategory[] | undefined =>
  Array.isArray(stored)
    ? stored.filter(isCategory).filter((category) => category.name !== focusWindowName)
    : undefined

const newCategory = (name: string): TaskCategory => ({ name, icon: defaultIconForCategory(name) })

export const categoriesFromNames = (names: unknown): TaskCategory[] =>
  Array.isArray(names)
    ? names
        .filter((name): name is string => typeof name === 'string' && name !== focusWindowName)
        .map(newCategory)
    : []

/** Adds every name that tasks use and the user has not deleted. Answers the same list when nothing is missing. */
export function withCategoriesInUse(
  list: readonly TaskCategory[],
  tasks: readonly Pick<Task, 'category'>[],
  hidden: readonly string[],
): readonly TaskCategory[] {
  const known = new Set([...list.map((category) => category.name), ...hidden, focusWindowName])
  const missing: TaskCategory[] = []
  for (const { category } of tasks) {
    if (!category || known.has(category)) continue
    known.add(category)
    missing.push(newCategory(category))
  }
  return missing.length === 0 ? list : [...list, ...missing]
}

export function withoutUnused(
  list: readonly TaskCategory[],
  names: readonly string[],
  tasks: readonly Pick<Task, 'category'>[],
): readonly TaskCategory[] {
  const used = new Set(tasks.map((task) => task.category))
  const kept = list.filter((category) => used.has(category.name) || !names.includes(category.name))
  return kept.length === list.length ? list : kept
}

/** Compared without regard to letter case. The name of the focus window is always taken. */
export function isCategoryNameTaken(list: readonly TaskCategory[], name: string): boolean {
  const wanted = name.trim().toLowerCase()
  return (
    wanted === focusWindowName.toLowerCase() ||
    list.some((category) => category.name.toLowerCase() === wanted)
  )
}

/** Puts a deleted category back where it stood, unless one of its name has come in the meantime. */
export function withCategoryAt(
  list: readonly TaskCategory[],
  category: TaskCategory,
  index: number,
): readonly TaskCategory[] {
  return list.some((entry) => entry.name === category.name) ? list : list.toSpliced(index, 0, category)
}
