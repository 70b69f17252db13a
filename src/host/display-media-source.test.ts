import { expect, test } from 'vitest'
import { fakeHost } from './testing/fake-host.ts'
import { getDisplayMediaSource } from './display-media-source.ts'

const refused = (message: string) => new DOMException(message, 'NotAllowedError')

test('a picked screen is the only source', async () => {
  fakeHost({ 'app.pickScreen': () => ({ status: 'picked', id: 'screen:0', name: 'Screen 1' }) })
  expect(await getDisplayMediaSource()).toEqual([{ id: 'screen:0', name: 'Screen 1' }])
})

test.each([
  ['cancelled', refused('Permission denied')],
  ['denied', refused('Permission denied by system')],
])('a choice that was %s fails as in a browser', async (status, error) => {
  fakeHost({ 'app.pickScreen': () => ({ status }) })
  await expect(getDisplayMediaSource()).rejects.toThrow(error)
})

test('a picker that doesn’t open is no refusal', async () => {
  fakeHost().call.mockRejectedValue(new Error('gone'))
  await expect(getDisplayMediaSource()).rejects.toThrow(new Error("Couldn't open the screen picker"))
})
