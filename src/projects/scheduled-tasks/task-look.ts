import { type Firing, makerLeftReason, type Repeat, type Trigger } from '#modules/trigger/data.ts'
import { wallClock } from '#modules/zone-clock.ts'
import { dateFormat, ownTimeZone } from '#src/lib/time/date-format.ts'
import { weekdayNames } from './task-draft.ts'

type WhoIs = (id: string) => string | undefined

/** "stopped" stands for all that the project's pause holds up. */
type TaskState = 'on' | 'paused' | 'stopped' | 'ended'

export type TaskLook = {
  readonly id: string
  readonly name: string
  readonly words: string
  readonly repeat: string
  readonly next?: string
  readonly madeBy: string
  readonly state: TaskState
  readonly note?: string
  /** Its last run did. */
  readonly failed: boolean
  readonly lastRun?: string
}

type LookOptions = {
  readonly now: Date
  readonly whoIs: WhoIs
  /** The project is. */
  readonly paused: boolean
  readonly timeZone?: string
  readonly lastFiring?: Firing
}

export function taskLook(task: Trigger, { now, whoIs, paused, timeZone, lastFiring: last }: LookOptions): TaskLook {
  const { id, name, what, state, nextAt, madeBy } = task
  const note = taskNote(task, whoIs)
  return {
    id,
    name: name ?? what,
    words: what,
    repeat: triggerText(task) + zoneNote(task.repeat, timeZone),
    ...(state === 'on' && nextAt && { next: whenText(nextAt, now, timeZone) }),
    madeBy: whoIs(madeBy) ?? 'Someone who left',
    state: taskState(state, paused),
    ...(note && { note }),
    failed: last?.outcome === 'failed' && state !== 'paused',
    ...(last && { lastRun: whenText(last.at, now, timeZone) }),
  }
}

function taskState(state: Trigger['state'], paused: boolean): TaskState {
  if (state === 'ended') return 'ended'
  if (paused) return 'stopped'
  return state === 'on' ? 'on' : 'paused'
}

function taskNote({ state, reason, madeBy }: Trigger, whoIs: WhoIs): string | undefined {
  if (state !== 'paused' || reason !== makerLeftReason) return state === 'paused' ? reason : undefined
  return `${whoIs(madeBy) ?? 'The person who made it'} left the project. Turn it on to take it over.`
}

export function taskBadge({ state, failed }: Pick<TaskLook, 'state' | 'failed'>) {
  if (state === 'paused') return { label: 'Paused', variant: 'warning' } as const
  if (state === 'ended') return { label: 'Ended', variant: 'secondary' } as const
  return failed ? ({ label: 'Last run failed', variant: 'destructive' } as const) : undefined
}

/** What starts a task. */
export function triggerText({ kind, source, repeat }: Pick<Trigger, 'kind' | 'source' | 'repeat'>): string {
  if (kind === 'github') return `On GitHub: ${source?.key ?? '*'}`
  if (kind === 'webhook') return 'On HTTP webhook (POST /api/trigger-webhook)'
  return repeat ? repeatText(repeat) : ''
}

/** Names the time zone of a task to people whose clocks show another time. */
function zoneNote(repeat: Repeat | undefined, ownZone = ownTimeZone()): string {
  const isEverywhere = !repeat || repeat.every === 'minutes' || haveSameTime(repeat.timeZone, ownZone)
  return isEverywhere ? '' : ` (${repeat.timeZone.replaceAll('_', ' ')})`
}

const HALF_YEAR_MS = 183 * 24 * 60 * 60 * 1000

/** In summer and in winter. */
function haveSameTime(one: string, other: string): boolean {
  if (one === other) return true
  try {
    return [Date.now(), Date.now() + HALF_YEAR_MS].every(time => wallClock(time, one) === wallClock(time, other))
  } catch {
    return false // a zone that this computer doesn't know
  }
}

/** When a task runs. */
export function repeatText({ every, time, date, weekday = 0, intervalMinutes = 0, cron = '' }: Repeat): string {
  switch (every) {
    case 'once':
      return `Once, on ${date ? dayText(date) : 'a day'} at ${clockText(time)}`
    case 'hour':
      return `Every hour at :${time.split(':')[1]}`
    case 'day':
      return `Every day at ${clockText(time)}`
    case 'weekdays':
      return `Every weekday at ${clockText(time)}`
    case 'week':
      return `Every ${weekdayNames[weekday]} at ${clockText(time)}`
    case 'minutes':
      return `Every ${intervalMinutes} minutes`
    case 'cron':
      return `Custom: ${cron}`
  }
}

const clock = { hour: 'numeric', minute: '2-digit' } as const
const monthAndDay = { month: 'short', day: 'numeric' } as const
const formats = {
  ruleClock: dateFormat(clock, 'en-US'),
  ruleDate: dateFormat(monthAndDay, 'en-US'),
  clock: dateFormat(clock, 'en-US'),
  date: dateFormat(monthAndDay, 'en-US'),
  dateYear: dateFormat({ ...monthAndDay, year: 'numeric' }, 'en-US'),
}

/** A rule’s day and its time of day are the same everywhere. */
const dayText = (date: string) => formats.ruleDate('UTC').format(Date.parse(`${date}T12:00Z`))
const clockText = (time: string) => formats.ruleClock('UTC').format(Date.parse(`2000-01-01T${time}Z`))

const DAY_MS = 24 * 60 * 60 * 1000
const nearDays: Readonly<Record<number, string>> = { [-1]: 'Yesterday', 0: 'Today', 1: 'Tomorrow' }

/** Such as "Tomorrow, 9:00 AM" or "Nov 27, 9:00 AM". */
export function whenText(time: string, now: Date, timeZone = ownTimeZone()): string {
  const at = new Date(time)
  const [there, here] = [at, now].map(moment => new Date(wallClock(moment.getTime(), timeZone)))
  const dayOf = (wall: Date | undefined) => Math.floor(Number(wall) / DAY_MS)
  const isThisYear = there?.getUTCFullYear() === here?.getUTCFullYear()
  const date = isThisYear ? formats.date : formats.dateYear
  const day = nearDays[dayOf(there) - dayOf(here)] ?? date(timeZone).format(at)
  return `${day}, ${formats.clock(timeZone).format(at)}`
}

/** The latest run of one task. */
export const lastFiring = (firings: readonly Firing[], triggerId: string): Firing | undefined =>
  firingsOf(firings, triggerId)[0]

/** Newest first. */
export const firingsOf = (firings: readonly Firing[], triggerId: string): readonly Firing[] =>
  firings.filter(firing => firing.triggerId === triggerId).sort((a, b) => (a.at < b.at ? 1 : a.at > b.at ? -1 : 0))

const otherOutcomes = {
  failed: { state: 'Error', why: 'It didn’t run' },
  skipped: { state: 'Cancelled', why: 'It was skipped' },
} as const

/** One line of a task's history. */
export function firingLine({ at, outcome, why }: Firing, now: Date, timeZone?: string) {
  const when = whenText(at, now, timeZone)
  if (outcome === 'ran') return { text: `${when}. Ran.` }
  const { state, why: unknown } = otherOutcomes[outcome]
  return { text: `${when}. ${why?.replace(/\.$/, '') || unknown}.`, state }
}
