import { expect, test } from 'vitest'
import { groupTries } from './group-tries.ts'

/** `A-` failed, `A+` passed, `note` was said. */
const item = (text: string) =>
  text === 'note' ? { text, tool: '', ok: true, said: text } : { text, tool: text.slice(0, -1), ok: text.endsWith('+') }

test.each([
  ['A- note B+ A+', 'A+(A-) note B+'],
  ['A- A-', 'A- A-'],
  ['A- A- B+ A+ A+', 'A+(A-,A-) B+ A+'],
  ['A- A+ A- A+', 'A+(A-) A+(A-)'],
  ['- A- + A+', '- A+(A-) +'],
])('%s becomes %s', (tries, expected) => {
  const groups = groupTries(tries.split(' ').map(item))
  const shown = groups.map(
    ({ item: { text }, failedTries }) =>
      text + (failedTries.length > 0 ? `(${failedTries.map(failed => failed.text).join()})` : ''),
  )
  expect(shown.join(' ')).toBe(expected)
})
