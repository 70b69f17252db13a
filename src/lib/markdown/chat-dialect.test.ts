import { expect, test } from 'vitest'
import { chatMarkdownPrepass } from './chat-prepass.ts'
import { firstWords, linksIn, toPlainText } from './plain-text.ts'
import { threadName } from './thread-name.ts'
import { deepNestingPattern } from './deep-nesting.ts'

const FENCE = '```'

test.each([
  ['quotes all that follows', 'a\nb\n>>> c\n\n>>> d', 'a\nb\n> c\n> \n> \\>>> d'],
  ['leaves code alone', `${FENCE}\n>>> a\n-# b \\|\n${FENCE}`, `${FENCE}\n>>> a\n-# b \\|\n${FENCE}`],
  ['quotes from a line where inline code begins', '>>> `a\nb`', '> `a\n> b`'],
  ['keeps code in the quote', `>>> a\n${FENCE}\n> b\n${FENCE}`, `> a\n> ${FENCE}\n> > b\n> ${FENCE}`],
  ['sets subtext apart', 'a\n-# b\nc', 'a\n\n-# b\n\nc'],
  ['needs words after the mark', '-#a\n-#  ', '-#a\n-#  '],
  ['ends a quote with its lines', '> a\nb', '> a\n\nb'],
])('%s', (_, text, expected) => expect(chatMarkdownPrepass(text)).toBe(expected))

test.each([
  ['Hi ||there|| ![a cat](cat.png)', 'Hi ▮▮▮ a cat'],
  ['||||', '||||'],
  ['a || b', 'a || b'],
  ['||a\n\nb||', '||a b||'],
  [String.raw`\||x||`, '||x||'],
  [String.raw`\|\|x\|\|`, '||x||'],
  ['`a \\| b`', String.raw`a \| b`],
  ['||https://x.y|| ||www.x.y|| z', '▮▮▮ ▮▮▮ z'],
  ['see https://x.y/a||b', 'see https://x.y/a||b'],
  ['> -# small\n\n\\-# not', 'small -# not'],
  ['>>> a\n>>> b', 'a >>> b'],
  ['- [api]: done\n- [web]: ||no||', '[api]: done [web]: ▮▮▮'],
  ['> ready?\n[api]: done\n[web]: waits for [api]', 'ready? [api]: done [web]: waits for [api]'],
  ['<pre>\n[api]: done\n</pre>', '<pre> [api]: done </pre>'],
  ['[Plan][1]\n\n[1]: https://x.y', 'Plan'],
  ['[Plan][2]\n\n[1]: https://x.y\n[2]: https://x.z', 'Plan [1]: https://x.y'],
  ['**重点：**内容 **สำคัญ:**อ่าน', '重点：内容 สำคัญ:อ่าน'],
  ['好的~需要3~5天，7~8 max~ `3~5`', '好的~需要3~5天，7~8 max~ 3~5'],
  ['30*40*50 cm, **3*4** `3*4`', '30*40*50 cm, 3*4 3*4'],
  ['>_<\n^_^ -_- (*^^*) *.* ^_^ _it_ **a**.**b**', '>_< ^_^ -_- (*^^*) *.* ^_^ it a.b'],
  ['(´・ω・`) `npm i`して（´;ω;`） (^\\_^)', '(´・ω・`) npm iして（´;ω;`） (^_^)'],
  ['3. Mai?', '3. Mai?'],
  ['```npm run build\n```', 'npm run build'],
  ['```git add .\ngit push\n```', 'git add . git push'],
  ['```js title="a.js"\nrun()\n```', 'run()'],
  [String.raw`\\srv\My files\_a_\*.txt`, String.raw`\\srv\My files\_a_\*.txt`],
  ['`C:\\.b` C:\\\\b **C:\\b** \\*', String.raw`C:\.b C:\b C:\b *`],
  [String.raw`C:\PROGRA~1\MICROS~1`, String.raw`C:\PROGRA~1\MICROS~1`],
  ['**见 https://x.y/a。**另见`https://x.y/b。`', '见 https://x.y/a。另见https://x.y/b。'],
  ['[公式](https://www.x.y/)を[版](https://x.y/?u=https://x.z)を', '公式を版を'],
  ['[https://x.y](https://x.y/a_(b))を', 'https://x.yを'],
  ['|a|b|\n|-|-|\n|https://x.y/a|「c」|', 'a b https://x.y/a 「c」'],
  ['`https://x.y`と[版](https://x.y/a_(b))を', 'https://x.yと版を'],
])('%s reads %s', (text, plain) => expect(toPlainText(text)).toBe(plain))

test.each(['Look ||the gardener||', 'Look [@ana](person:4008)', 'Look [@ana](person:4008) ||the gardener||'])(
  'what is hidden in %s stays hidden wherever the text is cut',
  text => {
    for (let length = 3; length < text.length; length++) {
      expect(firstWords(text, length)).not.toMatch(/gard|person|\[/)
    }
  },
)

test.each([
  ['见 https://x.y/a。（https://x.y/维基） https://x.y/ä.', 'https://x.y/a https://x.y/维基 https://x.y/ä'],
  ['[a](https://x.y/（a）)，**https://x.y/b**，www.x.y/c、', 'https://x.y/（a） https://x.y/b http://www.x.y/c'],
  ['انظر https://x.y/ب،_ج، ثم', 'https://x.y/ب،_ج'],
  ['注[^1]\n\n[^1]: https://x.y/a。另见', 'https://x.y/a'],
  ['(https://x.y/a_(가))를 "https://x.y/b"는 (https://x.y/c)を', 'https://x.y/a_(가) https://x.y/b https://x.y/c'],
  ['[https://x.y/a](https://x.y/a)를 https://x.y/서울_(도시)의', 'https://x.y/a https://x.y/서울_(도시)의'],
])('the addresses in %s end with the sentences around them', (text, links) =>
  expect(linksIn(text).join(' ')).toBe(links),
)

test('keeps the lines of a table, and a pipe in its cells', () => {
  expect(toPlainText('| a | `b\\|c` |\n|---|---|\n| 1 | 2 |', { lines: true })).toBe('a b|c\n1 2')
})

test('reads on after mentions, whose addresses are long', () => {
  const quip = '[@Quip](bot:f5e6d0b1-9fa5-4317-bc13-34f748434c6d)'
  expect(firstWords(`${quip} ${quip} deploy the list`, 50)).toBe('@Quip @Quip deploy the list')
  expect(threadName(`${quip} deploy **it**`)).toBe('@Quip deploy it')
})

test('reads no text that is nested too deeply', () => {
  expect(deepNestingPattern.test('> '.repeat(32))).toBe(false)
  expect(toPlainText(`a  b\n\n${'>'.repeat(33)} c`, { lines: true })).toBe(`a b\n${'>'.repeat(33)} c`)
})

test.each([
  '*a_'.repeat(3300) + '_a*'.repeat(3300),
  '!['.repeat(4000) + '](b)'.repeat(3000),
  ' _a*'.repeat(5000),
  '> a\n\n'.repeat(4000),
  '- '.repeat(5000),
  `http://a.b/${')'.repeat(18_000)}c`,
])('leaves %.9s… plain, which would take seconds', text =>
  expect(toPlainText(text)).toBe(text.replace(/\s+/g, ' ').trim()),
)
