import type { Call } from '#modules/screen/data.ts'
import type { Change } from '../server/change.ts'
import { askPage, beginWalk, moveWalk, walks } from '../places/walks.ts'
import { definePlay } from './plays.ts'

type Deed = Pick<Call, 'kind' | 'input'>

const touchSearch = (action: string, ...args: readonly string[]): Deed => ({
  kind: 'act',
  input: { steps: [{ ref: 'Search messages', action, args }] },
})
const search = (text: string) => touchSearch('setValue', text)

/** What a bot shows: it looks around, and writes a search without sending it. */
const TOUR: readonly Deed[] = [
  { kind: 'read', input: {} },
  // Where there is little room, the field is a button until then. Elsewhere this fails, and the bot goes on.
  touchSearch('press'),
  search('from:'),
  search('from:mara has:link'),
  search(''),
]

const stride = definePlay('bot leads', ({ id }: { id: string }) => [
  { afterMs: 1000, run: change => takeStep(change, id) },
])
const lapse = definePlay('walk lapses', ({ id }: { id: string }) => [
  { afterMs: 5 * 60_000, run: change => endWalk(change, id) },
])

export function leadPerson(change: Change, wanted: Parameters<typeof beginWalk>[1]) {
  walkOn(change, beginWalk(change, wanted).id)
}

/** The page answered: the next step follows, or the end. */
export function afterStep(change: Change, id: string) {
  const { steps = 0 } = walks.rows(change.store).get(id) ?? {}
  if (steps % TOUR.length === 0) endWalk(change, id)
  else walkOn(change, id)
}

export function walkOn(change: Change, id: string) {
  stride.begin(change, id, { id })
  lapse.begin(change, id, { id })
}

function takeStep(change: Change, id: string) {
  const walk = walks.rows(change.store).get(id)
  const next = TOUR[(walk?.steps ?? 0) % TOUR.length]
  if (walk?.state === 'live' && next) askPage(change, walk, next)
}

function endWalk(change: Change, id: string) {
  const walk = walks.rows(change.store).get(id)
  if (walk?.state === 'live') moveWalk(change, walk, 'ended')
}
