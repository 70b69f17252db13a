import type { IconName } from '#design/icons/icon.tsx'
import { isSetAside, type Thread, type ThreadControl, type ThreadView } from '#modules/thread/data.ts'
import { dateFormat } from '#src/lib/time/date-format.ts'

export type StateLook = {
  readonly icon: IconName
  readonly tone: 'neutral' | 'warning' | 'danger'
  /** The word for it. */
  readonly state: string
}

const WAITING_ON_YOU = 'Waiting on you'
export const STARTING_UP = 'Starting up'

const looks: Readonly<Record<Thread['state'], StateLook>> = {
  working: { icon: 'spinner', tone: 'neutral', state: 'Working' },
  waiting: { icon: 'help', tone: 'warning', state: WAITING_ON_YOU },
  ready: { icon: 'eye', tone: 'neutral', state: 'Ready for review' },
  done: { icon: 'check', tone: 'neutral', state: 'Resolved' },
  failed: { icon: 'warning', tone: 'danger', state: 'Failed' },
  stopped: { icon: 'stop', tone: 'neutral', state: 'Stopped' },
}

export const stateLook = (state: Thread['state']): StateLook => looks[state]

const controlLabels = [
  { control: 'rename', label: 'Rename' },
  { control: 'setAside', label: 'Set aside' },
  { control: 'stop', label: 'Stop' },
  { control: 'finish', label: 'Resolve' },
  { control: 'reopen', label: 'Reopen' },
] as const satisfies readonly { readonly control: ThreadControl; readonly label: string }[]
export type ThreadChoice = (typeof controlLabels)[number]

/** How a thread shows, what the viewer can do with it, and what of that its menu offers. */
export function threadLook({
  thread: { state },
  can,
}: Pick<ThreadView, 'can'> & { readonly thread: Pick<Thread, 'state'> }) {
  const controls = controlLabels.filter(({ control }) => can.includes(control))
  return { ...looks[state], controls, menu: controls.filter(({ control }) => isOffered(control, state)) }
}

function isOffered(control: ThreadChoice['control'], state: Thread['state']): boolean {
  if (control === 'finish') return state !== 'working' && state !== 'done'
  if (control === 'reopen') return state === 'done' || state === 'failed' || state === 'stopped'
  return true
}

/** It was started, and has done nothing yet. */
export const isStartingUp = ({ state, lastActiveAt }: Pick<Thread, 'state' | 'lastActiveAt'>): boolean =>
  state === 'working' && lastActiveAt === undefined

/** Such as "Since 3:05 PM", or with the date when that isn't today's. */
export function sinceText(date: Date, now: Date, timeZone?: string): string {
  const format = (name: keyof typeof formats, moment = date) => formats[name](timeZone).format(moment)
  const isNow = (name: keyof typeof formats) => format(name) === format(name, now)

  if (isNow('day')) return `Since ${format('clock')}`
  return `Since ${format(isNow('year') ? 'date' : 'dateYear')} at ${format('clock')}`
}

const date = { weekday: 'short', month: 'short', day: 'numeric' } as const
const formats = {
  clock: dateFormat({ hour: 'numeric', minute: '2-digit' }, 'en-US'),
  date: dateFormat(date, 'en-US'),
  dateYear: dateFormat({ ...date, year: 'numeric' }, 'en-US'),
  day: dateFormat({ dateStyle: 'short' }, 'en-US'),
  year: dateFormat({ year: 'numeric' }, 'en-US'),
}

export const setAsideLabel = (thread: Pick<Thread, 'asideUntil'>, now: Date): string | undefined =>
  isSetAside(thread, now.getTime()) ? 'Set aside' : undefined
