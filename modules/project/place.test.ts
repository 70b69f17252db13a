import { expect, test } from 'vitest'
import { projectOfPlace, threadPlaceId } from './place.ts'

test.each([
  ['p-1/thread/th-1', 'p-1'],
  ['p-1', 'p-1'],
  ['server:s-1', 'server:s-1'],
])('%s lies in %s', (place, project) => expect(projectOfPlace(place)).toBe(project))

test('a thread’s place leads back to its project', () => {
  expect(projectOfPlace(threadPlaceId('p-1', 'th-1'))).toBe('p-1')
  for (const [project, thread] of [
    ['p/1', 'th-1'],
    ['', 'th-1'],
    ['p-1', ''],
  ] as const) {
    expect(() => threadPlaceId(project, thread)).toThrow('A thread place needs a project id')
  }
})
