/**
 * Holds the ready-made outlines for new notes and fills one in when it is chosen. Small HTML
 * pieces are joined once, when the module loads, into the text of each template. Filling replaces
 * the first {date} in the title with the given day in the user's locale and hands the HTML on
 * unchanged. The date comes from a function, so a dollar sign in it would not be read as a
 * replacement pattern.
 */
export type NoteTemplate = {
  readonly id: string
  readonly emoji: string
  readonly name: string
  /** `{date}` stands for the day on which the note is made. */
  readonly title: string
  /**
   * Empty for the blank page, which also has no title.
   */
  readonly html: string
}

/**
 * The text goes in as it stands, so a heading with an ampersand or an angle bracket has to be
 * escaped beforehand.
 */
const heading = (text: string): string => `<h2>${text}</h2>`
const paragraph = '<p></p>'
const bullets = '<ul><li><p></p></li></ul>'
const threeNumbers = `<ol>${'<li><p></p></li>'.repeat(3)}</ol>`
/**
 * The data attributes set this list apart from plain bullets; it starts with one unticked, empty
 * item.
 */
const checklist = '<ul data-type="taskList"><li data-type="taskItem" data-checked="false"><p></p></li></ul>'

/**
 * Titles without {date} end in a space, ready for the user to write on.
 */
export const noteTemplates: readonly NoteTemplate[] = [
  {
    id: 'meeting',
    emoji: '🗣️',
    name: 'Meeting notes',
    title: 'Meeting · {date}',
    html: [
      heading('Who') + paragraph,
      heading('Agenda') + bullets,
      heading('Notes') + paragraph,
      heading('Decisions') + bullets,
      heading('Action items') + checklist,
    ].join(''),
  },
  {
    id: 'lecture',
    emoji: '🎓',
    name: 'Lecture notes',
    title: 'Lecture · {date}',
    html: [
      heading('Topic') + paragraph,
      heading('Key ideas') + bullets,
      heading('Questions I still have') + bullets,
      heading('Summary in my own words') + paragraph,
    ].join(''),
  },
  {
    id: 'idea',
    emoji: '💡',
    name: 'Idea',
    title: 'Idea: ',
    html: [
      heading('The idea') + paragraph,
      heading('Why it matters') + paragraph,
      heading('First small step') + checklist,
    ].join(''),
  },
  {
    id: 'weekly',
    emoji: '🔁',
    name: 'Weekly review',
    title: 'Weekly review · {date}',
    html: [
      heading('What went well') + bullets,
      heading('What was hard') + bullets,
      heading('What I learned') + paragraph,
      heading("Next week's 3 big things") + threeNumbers,
    ].join(''),
  },
  {
    id: 'project',
    emoji: '📋',
    name: 'Project brief',
    title: 'Project: ',
    html: [
      heading('Goal') + paragraph,
      heading('Why') + paragraph,
      heading('Scope') + bullets,
      heading('Not in scope') + bullets,
      heading('Milestones') + checklist,
      heading('Risks') + paragraph,
    ].join(''),
  },
  { id: 'blank', emoji: '📄', name: 'Blank page', title: '', html: '' },
]

/** The title and text of a new note. */
export const fillTemplate = ({ title, html }: NoteTemplate, date: Date = new Date()) => ({
  title: title.replace('{date}', () =>
    date.toLocaleDateString(undefined, { day: 'numeric', month: 'short', year: 'numeric' }),
  ),
  html,
})
