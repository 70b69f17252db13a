import { expect, test } from 'vitest'
import { shortLine } from './fields.ts'

test('a short line of a long text is there at once', () => {
  const long = ` One\n\n two ${'a '.repeat(5_000_000)}`
  const begun = performance.now()
  expect(shortLine(long, 9)).toBe('One two a')
  expect(performance.now() - begun).toBeLessThan(200)
})
