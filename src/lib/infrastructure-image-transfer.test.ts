import { expect, test } from 'vitest'
import { CloudflareImageId } from './infrastructure-image-transfer.ts'

test.each([
  ['2cdc28f0-017a-49c4-9ed7-87056c83901f', true],
  ['team/logo.v2/..png', true],
  ['😀'.repeat(1024), true],
  ['', false],
  ['a'.repeat(1025), false],
  ['half \uD83D', false],
  ['a\tb', false],
  ['a\\b', false],
  ['a/../b', false],
  ['./a', false],
  ['HTTPS://x/y', false],
])('image id %j: %s', (id, accepted) => {
  expect(CloudflareImageId.safeParse(id).success).toBe(accepted)
})
