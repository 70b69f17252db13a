import { componentElement } from '#kit/core/state/watch-changes.ts'
import type { AgentRecord } from '../components/component-record.ts'

/** The value as a person could have typed it: a field takes no more text than it has room for. */
export function fittingText(shown: readonly AgentRecord[], ref: string, value: unknown): unknown {
  if (typeof value !== 'string') return value
  const [target, ...others] = shown.filter(record => record.ref === ref || record.label === ref)
  const field = componentElement(target && others.length === 0 ? target.ref : ref)
  const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
  return isField && field.maxLength >= 0 ? value.slice(0, field.maxLength) : value
}
