import { instanceHooks } from '#kit/core/declaring/instance-hooks.ts'
import { perSession } from '#src/lib/session-scope.ts'

const MAX_CHANGES = 40
const earlier = perSession((): (() => void)[] => [])

/** Keeps a change that nobody watches yet. Its component has no name so far: to find that takes longer than the change. */
export function tellLater(tell: () => void) {
  const kept = earlier()
  kept.push(tell)
  if (kept.length > MAX_CHANGES) kept.shift()
}

/** Tells whoever has begun to watch of the latest changes before that, as far as their components are still there. */
export function tellEarlier() {
  for (const tell of earlier().splice(0)) tell()
}

/** Until the agent layer is there. */
export function keepChanges() {
  instanceHooks.change ??= (id, key, value, { reason, source }, previous) =>
    tellLater(() => instanceHooks.change?.(id, key, value, { reason, source }, previous))
  instanceHooks.commit ??= (id, key, value, { reason, source }) =>
    tellLater(() => instanceHooks.commit?.(id, key, value, { reason, source }))
}
