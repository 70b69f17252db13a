import { expect, test } from 'vitest'
import type { AgentChangeListener } from '#kit/core/state/agent-changes.ts'
import { endSession } from '#src/lib/session-scope.ts'
import type { Agent } from '../tools/create-agent.ts'
import { takePersonChanges, watchPersonChanges } from './person-changes.ts'

test('a bot hears what its person changed, and nothing of whoever was there before', () => {
  const listeners = new Set<AgentChangeListener>()
  const subscribe = (listener: AgentChangeListener) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const type = (value: string) => {
    for (const hear of listeners) hear({ ref: 'field', key: 'value', value, source: 'user' } as never, {} as never)
  }
  const watch = () => watchPersonChanges({ subscribe } as unknown as Agent)
  watch()
  type('48000')
  endSession()
  type('not asked for by any bot')
  watch()
  watch()
  type('Hello')
  expect(takePersonChanges().map(({ value }) => value)).toEqual(['Hello'])
  expect(takePersonChanges()).toEqual([])
})
