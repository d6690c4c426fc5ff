/*
 * Builds the icons for files, lists, page layouts, text formatting and writing tools through
 * createIcon calls that run at module load. Families such as the archive boxes, headings and pens
 * share a base outline and add strokes for the variant, so a change to the base reaches the whole
 * family. Where one thing lies in front of another, the hidden lines are left out of the path
 * data, because the outlines are not filled.
 */
import { createIcon } from './createIcon.tsx'
import { frame } from './shapes.ts'
import type { Primitive } from './createIcon.tsx'

/**
 * Two outlines in one string: the page, from x 5 to 19 and y 3 to 21, and the open crease of the
 * folded corner. Additions belong below the crease, which ends at y 8.5.
 */
const sheet =
  'M8 3h5.2a3 3 0 0 1 2.1.9l2.8 2.8a3 3 0 0 1 .9 2.1V18a3 3 0 0 1-3 3H8a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3zM13.5 3.2V7A1.5 1.5 0 0 0 15 8.5h3.9'
export const FileText = createIcon('FileText', [sheet, 'M9 12.75h6M9 16.5h6'])
export const FileDown = createIcon('FileDown', [sheet, 'M12 11.5v5.75M9.5 14.75l2.5 2.5 2.5-2.5'])
export const Folder = createIcon('Folder', [
  'M6 5h3.1a2.5 2.5 0 0 1 1.9.9l1.4 1.6H18a3 3 0 0 1 3 3V16a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V8a3 3 0 0 1 3-3z',
])
export const FolderOpen = createIcon('FolderOpen', [
  'M19 10.5a3 3 0 0 0-3-3h-3.6L11 5.9A2.5 2.5 0 0 0 9.1 5H6a3 3 0 0 0-3 3v8a3 3 0 0 0 3 3h10.7a3 3 0 0 0 2.9-2.2l1.1-3.8a2 2 0 0 0-1.9-2.5H9.3a3 3 0 0 0-2.9 2.2l-1.6 6',
])
/**
 * The lower edge lies at y 4 + 4.5 = 8.5, where the walls of the crate begin; the two have to move
 * together.
 */
const lid: Primitive = [3, 4, 18, 4.5, 1.5]
const crate = 'M4.5 8.5V17a3 3 0 0 0 3 3h9a3 3 0 0 0 3-3V8.5'
export const Archive = createIcon('Archive', [lid, crate, 'M10 12.5h4'])
export const ArchiveRestore = createIcon('ArchiveRestore', [
  lid,
  crate,
  'M12 17v-5.25M9.5 14.25l2.5-2.5 2.5 2.5',
])
export const Inbox = createIcon('Inbox', [
  frame,
  'M4 13.5h3.6a1 1 0 0 1 .9.55l.5 1a1 1 0 0 0 .9.55h4.2a1 1 0 0 0 .9-.55l.5-1a1 1 0 0 1 .9-.55H20',
])
/**
 * SVG lets numbers run together: a.8.8 0 0 1-1.3.65 is a radius of .8 by .8, then the rotation and
 * flags, then a step of -1.3 and .65. It ends at (16.7, 20.25), mirrored by (7.3, 20.25) on the
 * left.
 */
const ribbon =
  'M8.5 3.5h7A2.5 2.5 0 0 1 18 6v13.6a.8.8 0 0 1-1.3.65L12 16.5l-4.7 3.75A.8.8 0 0 1 6 19.6V6a2.5 2.5 0 0 1 2.5-2.5z'
export const Bookmark = createIcon('Bookmark', [ribbon])
export const BookmarkCheck = createIcon('BookmarkCheck', [ribbon, 'M9.25 9.75l2 2 3.5-3.75'])
export const BookOpen = createIcon('BookOpen', [
  'M12 6.75C10 4.9 7.4 4.1 4.25 4.25A1.3 1.3 0 0 0 3 5.55V16.5a1.3 1.3 0 0 0 1.3 1.3c3.1-.1 5.7 .4 7.7 1.95 2-1.55 4.6-2.05 7.7-1.95A1.3 1.3 0 0 0 21 16.5V5.55a1.3 1.3 0 0 0-1.25-1.3C16.6 4.1 14 4.9 12 6.75zM12 6.75v13',
])
export const StickyNote = createIcon('StickyNote', [
  'M7.5 4h9A3.5 3.5 0 0 1 20 7.5v5.6a3.5 3.5 0 0 1-1 2.5L15.6 19a3.5 3.5 0 0 1-2.5 1H7.5A3.5 3.5 0 0 1 4 16.5v-9A3.5 3.5 0 0 1 7.5 4zM14 19.8V16a2 2 0 0 1 2-2h3.8',
])
/**
 * The large-arc flag 1 takes the arc three quarters of the way round, from the right over the top
 * and left to the bottom; the remaining quarter is the peeled corner.
 */
export const Sticker = createIcon('Sticker', [
  'M21 12a9 9 0 1 0-9 9zM12 21c0-6.5 2.5-9 9-9',
  [8.75, 10],
  [13.5, 8.25],
])
export const Tag = createIcon('Tag', [
  'M7 4h4.6a3 3 0 0 1 2.1.9l5.9 5.9a3 3 0 0 1 0 4.2L15 19.6a3 3 0 0 1-4.2 0l-5.9-5.9a3 3 0 0 1-.9-2.1V7a3 3 0 0 1 3-3z',
  [8.5, 8.5],
])
/**
 * The rear sheet is an open path with its ends at (5.5, 15.5) and (15.5, 5.5), three units short
 * of the front sheet's edges at 8.5.
 */
export const Copy = createIcon('Copy', [
  [8.5, 8.5, 12, 12, 3],
  'M5.5 15.5a2 2 0 0 1-2-2v-7a3 3 0 0 1 3-3h7a2 2 0 0 1 2 2',
])
export const Layers = createIcon('Layers', [
  'M12 3.5L20.5 8 12 12.5 3.5 8zM3.5 12l8.5 4.5 8.5-4.5M3.5 16l8.5 4.5 8.5-4.5',
])
export const Box = createIcon('Box', ['M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9'])

export const LayoutGrid = createIcon('LayoutGrid', [
  [4, 4, 6.5, 6.5, 2],
  [13.5, 4, 6.5, 6.5, 2],
  [4, 13.5, 6.5, 6.5, 2],
  [13.5, 13.5, 6.5, 6.5, 2],
])
export const LayoutList = createIcon('LayoutList', [
  [4, 4, 6.5, 6.5, 2],
  [4, 13.5, 6.5, 6.5, 2],
  'M14 5.5h6M14 9h4M14 15h6M14 18.5h4',
])
export const Kanban = createIcon('Kanban', [frame, 'M8.25 8v8M12 8v4M15.75 8v6'])
export const GanttChartSquare = createIcon('GanttChartSquare', [frame, 'M8 8.25h5M10 12h6M8 15.75h4'])
export const BarChart3 = createIcon('BarChart3', ['M4 4v13a3 3 0 0 0 3 3h13M9 16v-4M13.5 16V7M18 16v-6'])

/**
 * Row heights 6.5, 12 and 17.5 match the bullets in List. ListChecks and ListTodo use 6.75, 12 and
 * 17.25, so they carry their own lines.
 */
const rows = 'M10 6.5h10M10 12h10M10 17.5h10'
export const List = createIcon('List', [rows, [5, 6.5], [5, 12], [5, 17.5]])
export const ListOrdered = createIcon('ListOrdered', [
  rows,
  'M4 5l1.5-1v5M3.75 15.75a1.6 1.6 0 0 1 3.1.5c0 1.4-3.1 2.25-3.1 4H7',
])
export const ListChecks = createIcon('ListChecks', [
  'M12.5 6.75H20M12.5 12H20M12.5 17.25H20M3.75 6.75L5.5 8.5 8.75 5M3.75 17.25L5.5 19l3.25-3.5',
])
export const ListTodo = createIcon('ListTodo', [
  [3.75, 4.25, 5, 5, 1.5],
  'M12.5 6.75H20M12.5 12H20M12.5 17.25H20M3.75 17.25L5.5 19l3.25-3.5',
])
export const ListPlus = createIcon('ListPlus', ['M4 5.5h16M4 11h7.5M4 16.5h7M16.75 11.5v7M13.25 15h7'])
export const AlignLeft = createIcon('AlignLeft', ['M4 6.5h16M4 12h10M4 17.5h13'])

/**
 * The upper bowl drops 7.25 on a radius of 3.6. Half the drop is 3.625, slightly more than the
 * radius, and SVG then enlarges the arc until it fits, giving a half circle.
 */
export const Bold = createIcon('Bold', [
  'M7 4.5h5.75a3.6 3.6 0 0 1 0 7.25H7zM7 11.75h6.75a3.9 3.9 0 0 1 0 7.75H7z',
])
export const Italic = createIcon('Italic', ['M10 4.5h8M6 19.5h8M14 4.5l-4 15'])
export const Underline = createIcon('Underline', ['M6.5 4v6.5a5.5 5.5 0 0 0 11 0V4M5.5 20h13'])
export const Strikethrough = createIcon('Strikethrough', [
  'M4 12h16M16.8 7.5C16.2 5.4 14.4 4.25 12 4.25c-2.8 0-4.8 1.5-4.8 3.75 0 .6.1 1.1.4 1.6M7 16.2c.5 2.2 2.4 3.55 5 3.55 2.9 0 5-1.5 5-3.9',
])
/**
 * Ends at x 12, which leaves the columns from x 16 to the digits.
 */
const letterH = 'M4 5.5v13M12 5.5v13M4 12h8'
export const Heading1 = createIcon('Heading1', [letterH, 'M16.5 11.75L19 10v8.5'])
export const Heading2 = createIcon('Heading2', [
  letterH,
  'M16 12.2a2.2 2.2 0 0 1 4.4.2c0 2.2-4.4 3.6-4.4 6.1h4.5',
])
export const Heading3 = createIcon('Heading3', [letterH, 'M16 10.25h4.4l-2.5 3.1a2.6 2.6 0 1 1-2.2 4'])
export const Type = createIcon('Type', ['M5 8V5h14v3M12 5v14M9 19h6'])
/**
 * The second mark repeats the first ten units further right.
 */
export const Quote = createIcon('Quote', [
  'M10 11.5H5.5A1.5 1.5 0 0 1 4 10V8a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 10 8v4.5a5 5 0 0 1-4 5M20 11.5h-4.5A1.5 1.5 0 0 1 14 10V8a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 20 8v4.5a5 5 0 0 1-4 5',
])

const barrel = 'M4 20l1-4.4L16.2 4.4a2.05 2.05 0 0 1 2.9 0l.5.5a2.05 2.05 0 0 1 0 2.9L8.4 19z'
export const Pencil = createIcon('Pencil', [barrel, 'M13.9 6.7l3.4 3.4'])
export const Pen = createIcon('Pen', [barrel])
export const PenLine = createIcon('PenLine', [barrel, 'M13 20h7'])
export const PenTool = createIcon('PenTool', [
  'M12 3l-5.5 9 2.75 5.5h5.5L17.5 12zM12 3v5.5M8.5 20.5h7',
  [12, 12],
])
export const Highlighter = createIcon('Highlighter', [
  'M9 10l5.6-5.6a2 2 0 0 1 2.8 0l2.2 2.2a2 2 0 0 1 0 2.8L14 15zM9 10v3l2 2h3M10 14l-3 3H4.5M4 20.5h16',
])
export const Eraser = createIcon('Eraser', [
  'M9.25 20.1l-5-5a2 2 0 0 1 0-2.8l8-8a2 2 0 0 1 2.8 0L19.75 9a2 2 0 0 1 0 2.8l-8.3 8.3zM8.25 8.3l7.5 7.5M11.45 20.1H19.75',
])
export const Trash2 = createIcon('Trash2', [
  'M4 6.5h16M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6 6.5l.8 11.2a3 3 0 0 0 3 2.8h4.4a3 3 0 0 0 3-2.8L18 6.5M10 11v5M14 11v5',
])
export const Delete = createIcon('Delete', [
  'M9.2 5H18a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3H9.2a3 3 0 0 1-2.3-1.1l-3.4-4.6a2.2 2.2 0 0 1 0-2.6l3.4-4.6A3 3 0 0 1 9.2 5zM11.5 9.5l5 5M16.5 9.5l-5 5',
])
