import type { Bot } from '#modules/bot/data.ts'
import { placeLocalId } from './place-id.ts'

/** A bot as the chat screens know it. Places are bare ids. */
export type ChatNativeBot = {
  readonly id: string
  /** Its home, with its kind. */
  readonly placeId: string
  readonly channel_id: string
  readonly home: string
  readonly name: string
  /** Its job. */
  readonly prompt: string
  /** Who made it. */
  readonly by: string
  readonly by_id: string
  readonly previews: readonly never[]
  readonly mode?: undefined
  readonly model?: string
  readonly routingEnabled: boolean
  readonly face?: string
  readonly personality?: string
  readonly kind: 'staying'
  readonly teammate: false
  readonly worker?: undefined
  readonly paused: boolean
  /** The viewer made it. */
  readonly canEditModel: boolean
  readonly canReadFiles: true
  /** Where else it is. */
  readonly groups: readonly string[]
}

export function toChatNativeBot(bot: Bot, viewerId?: string): ChatNativeBot {
  const { id, name, job, makerId, placeId, alsoIn, model, routing, face, personality, paused = false } = bot
  const home = placeLocalId(placeId)
  return {
    id,
    placeId,
    channel_id: home,
    home,
    name,
    prompt: job,
    by: makerId,
    by_id: makerId,
    previews: [],
    ...(model && { model }),
    routingEnabled: routing !== undefined,
    ...(face && { face }),
    ...(personality && { personality }),
    kind: 'staying',
    teammate: false,
    paused,
    canEditModel: viewerId !== undefined && viewerId === makerId,
    canReadFiles: true,
    groups: alsoIn.map(placeLocalId),
  }
}
