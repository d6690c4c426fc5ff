export type NoteTemplate = {
  readonly id: string
  readonly emoji: string
  readonly name: string
  /** `{date}` stands for the day on which the note is made. */
  readonly title: string
  readonly html: string
}

const heading = (text: string): string => `<h2>${text}</h2>`
const paragraph = '<p></p>'
const bullets = '<ul><li><p></p></li></ul>'
const checklist = '<ul data-type="taskList"><li data-type="taskItem" data-checked="false"><p></p></li></ul>'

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
]
