import { dayMotifs } from './motifs/days.ts'
import { growthMotifs } from './motifs/growth.ts'
import type { Motif } from './motifs/shapes.ts'
import { workMotifs } from './motifs/work.ts'

/** What each badge shows, by its id. */
export const emblemPaths: Readonly<Record<string, Motif>> = { ...workMotifs, ...growthMotifs, ...dayMotifs }
