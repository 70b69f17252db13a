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

/** Rows lie in the order in which they were put, so the old ones come first. */
function forgetOld(answers: Table<Remembered>) {
  const old: string[] = []
  for (const [request, { until }] of answers.entries()) {
    if (until > Date.now()) break
    old.push(request)
  }
  for (const request of old) answers.remove(request)
}
