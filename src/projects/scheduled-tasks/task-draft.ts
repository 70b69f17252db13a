import type { Repeat, Trigger, TriggerKind } from '#modules/trigger/data.ts'

export const taskKinds = [
  { id: 'schedule', label: 'Schedule' },
  { id: 'github', label: 'GitHub event' },
  { id: 'webhook', label: 'HTTP webhook' },
] as const satisfies readonly { readonly id: TriggerKind; readonly label: string }[]
export type TaskKind = (typeof taskKinds)[number]['id']

/** How the form lets people say when a task runs. */
export const repeatKinds = [
  { id: 'hour', label: 'Hourly' },
  { id: 'day', label: 'Daily' },
  { id: 'week', label: 'Weekly' },
  { id: 'custom', label: 'Custom' },
] as const
export type RepeatKind = (typeof repeatKinds)[number]['id']

export const weekdayNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'] as const

/** What the form edits. */
export type ScheduledTaskDraft = {
  readonly kind: TaskKind
  readonly name: string
  /** The words with which each run starts a thread. */
  readonly what: string
  readonly schedule: RepeatKind
  /** Past the hour, as typed. */
  readonly minute: string
  readonly time: string
  readonly weekday: number
  readonly cron: string
  readonly timeZone: string
  readonly githubEvent: string
  /** Shown once; empty for a task that keeps the one it has. */
  readonly webhookToken: string
  /** A repeat that the form can't show. It is saved as it is until another is picked. */
  readonly kept?: Repeat
}

export const newTaskDraft = (timeZone: string): ScheduledTaskDraft => ({
  kind: 'schedule',
  name: '',
  what: '',
  schedule: 'day',
  minute: '0',
  time: '09:00',
  weekday: 1,
  cron: '0 9 * * 1-5',
  timeZone,
  githubEvent: 'pull_request.opened',
  webhookToken: '',
})

/** When the task runs, as one: beside half of somebody else's change, half of it would mean something new. */
export const whenOf = ({ schedule, minute, time, weekday, cron, timeZone, kept }: ScheduledTaskDraft) => ({
  schedule,
  minute,
  time,
  weekday,
  cron,
  timeZone,
  kept,
})

type StoredTask = Pick<Trigger, 'kind' | 'name' | 'what' | 'source' | 'repeat'>

export function draftFromTask({ kind, name = '', what, source, repeat }: StoredTask, timeZone: string) {
  const blank = newTaskDraft(timeZone)
  const draft: ScheduledTaskDraft = {
    ...blank,
    kind: kind === 'github' || kind === 'webhook' ? kind : 'schedule',
    name,
    what,
    githubEvent: (kind === 'github' && source?.key) || blank.githubEvent,
  }
  return repeat ? applyRepeat(draft, repeat) : draft
}

export function applyRepeat(given: ScheduledTaskDraft, repeat: Repeat): ScheduledTaskDraft {
  const { every, time, timeZone, weekday = 1, cron = '', intervalMinutes = 60 } = repeat
  const draft = { ...given, timeZone }
  const [hour = 0, minute = 0] = time.split(':').map(Number)
  switch (every) {
    case 'hour':
      return { ...draft, schedule: 'hour', minute: String(minute) }
    case 'day':
      return { ...draft, schedule: 'day', time }
    case 'week':
      return { ...draft, schedule: 'week', time, weekday }
    case 'cron':
      return { ...draft, schedule: 'custom', cron }
    case 'weekdays':
      return { ...draft, schedule: 'custom', cron: `${minute} ${hour} * * 1-5` }
    case 'minutes':
      // Every 90 minutes has no cron line: "*/90" would run once an hour.
      if (60 % intervalMinutes !== 0) return { ...draft, schedule: 'custom', kept: repeat }
      return { ...draft, schedule: 'custom', cron: `*/${intervalMinutes} * * * *`, kept: repeat }
    case 'once':
      return { ...draft, kept: repeat }
  }
}

const CLOCK_TIME = /^([01]\d|2[0-3]):[0-5]\d$/
const CRON_FIELDS = 5

/** When the task runs; nothing while that isn't said in full. */
export function repeatOfDraft(draft: ScheduledTaskDraft): Repeat | undefined {
  const { kept, schedule, minute, time, weekday, timeZone } = draft
  if (kept) return kept
  switch (schedule) {
    case 'hour': {
      const past = Number(minute)
      if (!Number.isInteger(past) || past < 0 || past > 59) return undefined
      return { every: 'hour', time: `00:${String(past).padStart(2, '0')}`, timeZone }
    }
    case 'day':
      return CLOCK_TIME.test(time) ? { every: 'day', time, timeZone } : undefined
    case 'week':
      return CLOCK_TIME.test(time) ? { every: 'week', time, timeZone, weekday } : undefined
    case 'custom': {
      const cron = draft.cron.trim()
      return cron.split(/\s+/).length === CRON_FIELDS ? { every: 'cron', time: '00:00', timeZone, cron } : undefined
    }
  }
}

export const pickRepeatKind = (draft: ScheduledTaskDraft, schedule: RepeatKind): ScheduledTaskDraft => ({
  ...draft,
  schedule,
  kept: undefined,
})

export function draftIsComplete(draft: ScheduledTaskDraft): boolean {
  if (!draft.name.trim() || !draft.what.trim()) return false
  if (draft.kind === 'github') return draft.githubEvent.trim() !== ''
  return draft.kind === 'webhook' || repeatOfDraft(draft) !== undefined
}
