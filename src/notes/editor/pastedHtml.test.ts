// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { readablePaste } from './pastedHtml.ts'

const point = (level: number, sign: string, text: string) =>
  `<p class=MsoListParagraph style='text-indent:-18.0pt;mso-list:l0 level${level} lfo1'><![if !supportLists]><span style='mso-list:Ignore'>${sign}<span>&nbsp;</span></span><![endif]>${text}</p>`

test.each([
  [
    'the cells of a table stay apart',
    '<table><tr><th>Crop</th><th>kg</th></tr><tr><td><p>Beans</p></td><td><b>12</b></td></tr></table>',
    '<p><strong>Crop</strong> | <strong>kg</strong></p><p>Beans | <b>12</b></p>',
  ],
  [
    'a table that only places things falls into its parts',
    '<table><tr><td><h2>News</h2><table><tr><td>a</td><td>b</td></tr></table></td><td><ul><li>x</li></ul></td></tr></table>',
    '<div><h2>News</h2><p>a | b</p></div><div><ul><li>x</li></ul></div>',
  ],
  [
    'the lists of office documents are lists, with their steps and numbers',
    `${point(1, '·', 'One')}${point(2, 'o', 'Deep')}${point(1, '·', 'Two')}<p>Between</p>${point(1, '3.', 'Three')}`,
    '<ul><li><p>One</p><ul><li><p>Deep</p></li></ul></li><li><p>Two</p></li></ul><p>Between</p><ol start="3"><li><p>Three</p></li></ol>',
  ],
  [
    'headings beyond the third stay headings, buttons go',
    '<h5>Small</h5><p><button>Share</button>Text</p>',
    '<h3>Small</h3><p>Text</p>',
  ],
  [
    'the stanzas of a poem in a mail stay apart',
    '<div>O rose<br></div><div><br></div><div>The worm</div>',
    '<div>O rose<br></div><div><p></p></div><div>The worm</div>',
  ],
])('%s', (_, pasted, expected) => {
  expect(readablePaste(pasted).replace(/<!--.*?-->/g, '')).toBe(expected)
})
