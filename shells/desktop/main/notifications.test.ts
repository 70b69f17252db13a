import { expect, test } from 'vitest'
import { control } from '#standin'
import { notifications } from './notifications.ts'

test('a notification shows code and markup as they were written', () => {
  notifications.show({ title: 'Ann & Bo', body: 'a List<String> & more', onClick() {} })
  const body = process.platform === 'linux' ? 'a List&lt;String&gt; &amp; more' : 'a List<String> & more'
  expect(control.do.state().notifications).toEqual([{ title: 'Ann & Bo', body }])
})
