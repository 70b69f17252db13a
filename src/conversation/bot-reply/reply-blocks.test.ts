import { expect, test } from 'vitest'
import type { ReplyPart } from '#modules/message/bot-reply.ts'
import { replyBlocks } from './reply-blocks.ts'

const part = (word: string): ReplyPart => {
  const [type, arg] = word.split(':')
  if (type === 'start') return { type: 'step', tool: 'team_start', arg, status: 'done' }
  if (type === 'step') return { type, tool: 'exec', status: 'done' }
  return { type, text: arg } as ReplyPart
}

test.each([
  ['text step step start:a start:b text', 'threads:3(2) part:0 steps:1(2) part:5'],
  ['start:a text start:b', 'threads:0(1) threads:2(1) part:1'],
  ['text text screen hologram', 'part:0 part:1'],
  ['start step', 'steps:0(2)'],
])('%s is drawn as %s', (parts, expected) => {
  const blocks = replyBlocks(parts.split(' ').map(part)).map(block => {
    const index = block.key.split(':')[1]
    if (block.type === 'part') return `part:${index}`
    return `${block.type}:${index}(${block.type === 'steps' ? block.steps.length : block.threads.length})`
  })
  expect(blocks.join(' ')).toBe(expected)
})
