import type { botRecords } from '#modules/bot/records.ts'
import type { triggerRecords } from '#modules/trigger/records.ts'
import type { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import type { Records } from '#src/records/create-records.ts'
import { refusalText } from '../trail/refusal-text.ts'
import type { HelperRole } from './pick-helper-bot.ts'
import { watchBotPresets } from './watch-bot-presets.ts'

type BotCommands = Records<typeof botRecords.contract, typeof botRecords.spec>['commands']
type TriggerCommands = Records<typeof triggerRecords.contract, typeof triggerRecords.spec>['commands']

export type WatchBotSurroundings = {
  readonly serverId: string
  /** The active projects', in their order. */
  readonly projectIds: readonly string[]
  readonly botCommands: Pick<BotCommands, 'create' | 'pause'>
  readonly triggerCommands: Pick<TriggerCommands, 'create'>
  readonly refetch: () => Promise<void>
  readonly toaster: Pick<typeof defaultToaster, 'success' | 'error'>
}

const notices = {
  reviewer: { watches: 'is watching flagged merges on main.', failed: 'Couldn’t add a Reviewer bot.' },
  sre: { watches: 'is watching main health on deploys and every 30 minutes.', failed: 'Couldn’t add an SRE bot.' },
} as const

const DIRECT = { direct: true } as const

/** Makes the bot of a role and what wakes it, and tells how that went. */
export async function addWatchBot(role: HelperRole, surroundings: WatchBotSurroundings): Promise<void> {
  const { refetch, toaster } = surroundings
  const { watches, failed } = notices[role]
  try {
    const made = await wakefulBot(role, surroundings)
    if (!made.ok) {
      toaster.error(refusalText(made.error, failed))
      return
    }
    const { id, name } = made.value
    const wakeUps = await Promise.allSettled(makeTriggers(role, id, surroundings))
    await refetch()
    toaster.success(`${name} ${watches}`)
    // A member may not wake it from the whole server: its projects do. The clock comes last.
    const areSet = wakeUps.map(wakeUp => wakeUp.status === 'fulfilled' && wakeUp.value.ok)
    const isAwake = watchBotPresets[role].timerWhat ? areSet.at(-1) : areSet.includes(true)
    if (!isAwake) toaster.error(`Some of what wakes ${name} couldn’t be set up.`)
  } catch {
    toaster.error(failed)
  }
}

/** The same request again is answered with the bot made before, which somebody may have paused or dismissed since. */
async function wakefulBot(role: HelperRole, { serverId, projectIds, botCommands }: WatchBotSurroundings) {
  const { name, job, personality } = watchBotPresets[role]
  const [placeId = serverPlaceId(serverId)] = projectIds
  for (let requestId = `watch-bot:${role}:${serverId}`; ;) {
    const made = await botCommands.create({ name, job, personality, placeId }, { ...DIRECT, requestId }).result
    if (!made.ok) return made
    const { id } = made.value
    const woken = await botCommands.pause({ id, paused: false }, DIRECT).result
    if (woken.ok || errorCodeOf(woken.error) !== 'NOT_FOUND') return woken
    requestId = `watch-bot:${role}:${serverId}:${id}`
  }
}

function makeTriggers(role: HelperRole, botId: string, surroundings: WatchBotSurroundings) {
  const { serverId, projectIds, triggerCommands } = surroundings
  const { triggerKind: kind, triggerWhat: what, timerName, timerWhat, timerRepeat } = watchBotPresets[role]
  const serverPlace = serverPlaceId(serverId)
  const target = { kind: 'bot', id: botId } as const
  const made = [serverPlace, ...projectIds].map(placeId =>
    triggerCommands.create(
      { placeId, kind, what, target },
      { ...DIRECT, requestId: `watch-trigger:${role}:${placeId}:${botId}` },
    ),
  )
  if (timerName && timerWhat && timerRepeat) {
    const timer = { name: timerName, what: timerWhat, repeat: timerRepeat }
    const schedule = { placeId: serverPlace, kind: 'schedule', ...timer, target } as const
    made.push(triggerCommands.create(schedule, { ...DIRECT, requestId: `watch-timer:${role}:${serverPlace}:${botId}` }))
  }
  return made.map(({ result }) => result)
}
