import { expect, it } from 'vitest'
import { parkedNoteContent } from './parkedNote.ts'

it('keeps parked thoughts as text, whatever they look like', () => {
  const thoughts = ['Tom & Ines', '<p>bold</p> <img src=x>'].map((text, index) => ({
    id: String(index),
    text,
    at: '',
  }))
  expect(parkedNoteContent(thoughts)).toBe(
    '<ul data-type="taskList">' +
      '<li data-type="taskItem" data-checked="false"><p>Tom &amp; Ines</p></li>' +
      '<li data-type="taskItem" data-checked="false"><p>&lt;p&gt;bold&lt;/p&gt; &lt;img src=x&gt;</p></li>' +
      '</ul>',
  )
})
