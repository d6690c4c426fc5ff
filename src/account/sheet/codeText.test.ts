import { expect, it } from 'vitest'
import { eraseBefore, fillFrom, typeInto } from './codeText.ts'

it.each([
  ['a pasted code with a space', fillFrom('', 0, ' 123 456 '), { code: '123456', next: 5 }],
  ['more digits than fit', fillFrom('', 0, '12345678'), { code: '123456', next: 5 }],
  ['no digits', fillFrom('12', 2, 'ab'), null],
  ['a digit past a gap', typeInto('12', 4, '7'), { code: '127', next: 3 }],
  ['a digit over another', typeInto('1234', 1, '9'), { code: '1934', next: 2 }],
  ['an emptied box', typeInto('1234', 1, ''), { code: '134', next: 1 }],
  ['a letter over a digit', typeInto('1234', 1, 'x'), null],
  ['Backspace in the box after the last digit', eraseBefore('123', 3), { code: '12', next: 2 }],
])('takes %s', (_case, change, expected) => {
  expect(change).toEqual(expected)
})
