import type { NewToken } from '#kit/text-entry/token-input/token-value.ts'
import type { Reference } from '#src/conversation/text/reference.ts'
import { referenceToToken } from '#src/conversation/text/reference-links.ts'
import type { ComposerTrigger } from './composer-triggers.ts'

/** What may follow a name at once. */
const END = /[\s.,!?;:)\]]$/
const TRAILING = /[.,!?;:)\]]+$/
const GOES_ON = /^[\p{L}\p{N}_-]/u

type Match = { readonly reference: Reference; readonly length: number }

/** The thing whose name follows a trigger, the longest if several do. */
export function matchTriggerLabel({ search, minQuery = 1 }: ComposerTrigger, after: string): Match | undefined {
  const word = (/^\S+/.exec(after)?.[0] ?? '').replace(TRAILING, '')
  if (word.length < minQuery) return undefined
  let longest: Match | undefined
  for (const { reference, label } of search(word)) {
    const isNamed = after.slice(0, label.length).toLowerCase() === label.toLowerCase()
    if (!reference || !isNamed || GOES_ON.test(after.slice(label.length))) continue
    if (!longest || label.length > longest.length) longest = { reference, length: label.length }
  }
  return longest
}

/** A trigger at the start of a word, with what its name stands for. */
function matchAt(text: string, index: number, triggers: readonly ComposerTrigger[]): Match | undefined {
  const trigger = triggers.find(({ char, boundary }) => boundary !== 'start' && char === text[index])
  const isWordStart = index === 0 || /[\s([]/.test(text[index - 1] ?? '')
  return trigger && isWordStart ? matchTriggerLabel(trigger, text.slice(index + 1)) : undefined
}

/** Turns names after triggers into references; the same list when there are none. */
export function tokenizeKnownReferences(
  value: readonly (string | NewToken)[],
  triggers: readonly ComposerTrigger[],
): readonly (string | NewToken)[] {
  let hasChanged = false
  const parts = value.flatMap(part => {
    if (typeof part !== 'string') return [part]
    const pieces: (string | NewToken)[] = []
    let from = 0
    for (let index = 0; index < part.length; index++) {
      const match = matchAt(part, index, triggers)
      if (!match) continue
      pieces.push(part.slice(from, index), referenceToToken(match.reference))
      from = index + 1 + match.length
      index = from - 1
    }
    if (from === 0) return [part]
    hasChanged = true
    return [...pieces, part.slice(from)]
  })
  return hasChanged ? parts : value
}

type TypedReference = { readonly start: number; readonly reference: Reference }

/** The name that was ended by the last character of the text before the caret. */
export function findTypedReference(text: string, triggers: readonly ComposerTrigger[]): TypedReference | undefined {
  if (!END.test(text)) return undefined
  const named = text.slice(0, -1)
  for (let start = 0; start < named.length; start++) {
    const match = matchAt(named, start, triggers)
    if (match && start + 1 + match.length === named.length) return { start, reference: match.reference }
  }
  return undefined
}
