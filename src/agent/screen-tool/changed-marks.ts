import { componentElement } from '#kit/core/state/watch-changes.ts'
import { perSession } from '#src/lib/session-scope.ts'

const ATTRIBUTE = 'data-bot-changed'

/** The controls that show who changed them, by what their marks belong to: a suggestion, or the changes of bots. */
const marks = perSession(() => new Map<string, Map<string, string>>())

export function markChanged(owner: string, refs: Iterable<string>, names: string) {
  const own = marks().get(owner) ?? new Map<string, string>()
  marks().set(owner, own)
  for (const ref of refs) {
    own.set(ref, names)
    showMark(ref)
  }
}

export function unmarkAll(owner: string) {
  const refs = [...(marks().get(owner)?.keys() ?? [])]
  marks().delete(owner)
  refs.forEach(showMark)
}

/** The person has taken the control over. */
export function unmark(ref: string) {
  for (const own of marks().values()) own.delete(ref)
  showMark(ref)
}

function showMark(ref: string) {
  const names = [...marks().values()].findLast(own => own.has(ref))?.get(ref)
  const element = componentElement(ref)
  if (names === undefined) element?.removeAttribute(ATTRIBUTE)
  else element?.setAttribute(ATTRIBUTE, names)
}
