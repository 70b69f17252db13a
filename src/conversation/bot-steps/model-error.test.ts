import { expect, test } from 'vitest'
import { classifyModelError } from './model-error.ts'

const BUSY = 'The model is busy right now. Try again in a moment.'
const OURS = "Something broke on our side, so there's no reply."
const REFUSED = 'The model provider refused the request. A model key or its access may need a look.'

test.each([
  [undefined, "Something went wrong, so there's no reply."],
  ['  ', "Something went wrong, so there's no reply."],
  ['The provider is overloaded right now. Please retry.', 'The provider is overloaded right now. Please retry.'],
  ['Your allowance resets at 5pm (UTC).', 'Your allowance resets at 5pm (UTC).'],
  ['Cancelled.', 'Cancelled.'],
])('%j is told as “%s”', (error, message) => expect(classifyModelError(error)).toEqual({ message }))

test.each([
  ['Error: 429 Too Many Requests', BUSY],
  ['Overloaded', BUSY],
  ['Request timed out', 'The connection to the model dropped.'],
  ['401 Unauthorized', REFUSED],
  ['invalid x-api-key', REFUSED],
  ['TypeError: x is not a function', OURS],
  ['It failed.\n    at run (worker.js:4:2)\nDone.', OURS],
  ['sendMessage(…) gave nothing.', OURS],
  ['Port 4290 is taken', OURS],
])('%j is told as “%s”, with the text as details', (error, message) =>
  expect(classifyModelError(error)).toEqual({ message, details: error }),
)
