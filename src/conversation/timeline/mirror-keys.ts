import { type Branch, type Mirror, Pause } from '#modules/mirror/data.ts'

type Reason = Pause['reason']

/** These stop the whole mirror; all others one branch. */
const WHOLE: ReadonlySet<Reason> = new Set(['connectionGone', 'unreachable', 'repositoryTooBig'])

const MAX_DETAIL = 160

/** A row of the timeline is told by its key alone, so that it keeps its words once its reason is gone. */
const keyOf = (...fields: readonly (string | undefined)[]) => fields.map(field => field ?? '').join('|')

export const linkedRowKey = ({ theirs, linkedBy, createdAt }: Mirror): string =>
  keyOf('', 'linked', theirs, linkedBy, createdAt)

export const unlinkedRowKey = ({ theirs, unlinkedBy, updatedAt }: Mirror): string =>
  keyOf('', 'unlinked', theirs, unlinkedBy, updatedAt)

/** The keys of what keeps the mirror from copying now. */
export function mirrorPauseKeys(mirror: Mirror): readonly string[] {
  if (mirror.state === 'closed') return []
  const stop = wholeStop(mirror)
  if (stop) return [keyOf('', stop.reason, '', '', mirror.createdAt)]
  return mirror.branches.flatMap(branch => {
    const pause = pauseOf(branch)
    return pause && !pause.thread ? [branchStopKey(branch.name, pause)] : []
  })
}

/** Why nothing is copied at all. */
export const wholeStop = ({ pause, branches }: Mirror): Pause | undefined =>
  [pause, ...branches.map(branch => branch.pause)].find(known => known && WHOLE.has(known.reason))

export const pauseOf = ({ state, pause }: Branch): Pause | undefined => (state === 'paused' ? pause : undefined)

function branchStopKey(branch: string, { reason, ours, theirs, detail }: Pause): string {
  const said = reason === 'refused' && detail?.replace(/\s+/g, ' ').replaceAll('|', '/').trim().slice(0, MAX_DETAIL)
  return keyOf(branch, reason, ours, theirs, ...(said ? [said] : []))
}

type MirrorKey = {
  readonly branch: string
  readonly reason: Reason | 'linked' | 'unlinked'
  /** Of a linked or unlinked row, the repository. */
  readonly ours: string
  /** Of a linked or unlinked row, the person. */
  readonly theirs: string
  readonly rest: string
}

/** The name of a branch may hold the sign between the fields, so the reason is looked for. */
const KEY = new RegExp(
  `^(.*)\\|(${Pause.shape.reason.options.join('|')}|linked|unlinked)\\|([^|]*)\\|([^|]*)(?:\\|(.*))?$`,
)

export function readMirrorKey(key: string): MirrorKey {
  const [, branch = '', reason = 'refused', ours = '', theirs = '', rest = ''] = KEY.exec(key) ?? []
  return { branch, reason: reason as MirrorKey['reason'], ours, theirs, rest }
}
