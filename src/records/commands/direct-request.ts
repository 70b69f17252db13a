import { randomId } from '#core/random-id.ts'

/** The options of a command whose outcome somebody waits for, and whose id says what it does to what. */
export const directRequest = (deed: string, target: string, key = randomId()) => ({
  direct: true,
  requestId: `${deed}:${target}:${key}`,
})
