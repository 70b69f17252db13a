import { isRecord } from '#core/json-schema.ts'
import type { Store, Table } from './store.ts'

type Remembered = { readonly answer: unknown; readonly until: number }

const HOUR_MS = 3_600_000
const answersOf = (store: Store) => store.table<Remembered>('requests')

/** What the same request was answered before. */
export function knownAnswer(store: Store, request: string): { readonly answer: unknown } | undefined {
  const known = answersOf(store).get(request)
  return known && known.until > Date.now() ? known : undefined
}

/** Only within a change. */
export function rememberAnswer(store: Store, request: string, answer: unknown, hours: number) {
  const answers = answersOf(store)
  forgetOld(answers)
  answers.put(request, { answer, until: Date.now() + hours * HOUR_MS })
}

/** What was taken away may be made again under the same id, such as a helper that everybody adds in one way. */
export function forgetAnswersWith(store: Store, commands: readonly string[], input: object) {
  const answers = answersOf(store)
  const named = new Set<unknown>(Object.values(input))
  const gone = Array.from(answers.entries()).filter(
    ([request, { answer }]) =>
      commands.some(command => request.includes(` ${command} `)) && isRecord(answer) && named.has(answer.id),
  )
  for (const [request] of gone) answers.remove(request)
}

/** Rows lie in the order in which they were put, so the old ones come first. */
function forgetOld(answers: Table<Remembered>) {
  const old: string[] = []
  for (const [request, { until }] of answers.entries()) {
    if (until > Date.now()) break
    old.push(request)
  }
  for (const request of old) answers.remove(request)
}
