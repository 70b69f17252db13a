import type { Channel } from '#modules/channel/data.ts'
import type { Project } from '#modules/project/data.ts'
import type { PlaceMark } from '../marks/place-mark.ts'
import { parseMark } from '../marks/stored-mark.ts'

/** A server's channel as the chat screens know it. */
export type ChatNativeChannel = {
  readonly _id: string
  readonly server_id: string
  readonly name: string
  readonly type: Channel['kind']
  readonly topic?: string
  readonly slow_seconds?: number
  readonly category?: string
  readonly private?: boolean
  readonly position?: number
  readonly tags?: readonly string[]
  readonly mark?: PlaceMark
  /** The channel belongs to a project of the same id. */
  readonly bot_project?: true
  readonly bot_paused?: false
  readonly bot_archived?: boolean
}

export function toChatNativeChannel(channel: Channel, project?: Pick<Project, 'name' | 'state'>): ChatNativeChannel {
  const { id, serverId, name, kind, topic, slowModeSeconds, category, order, tags, archived } = channel
  const mark = parseMark(channel.mark)
  return {
    _id: id,
    server_id: serverId,
    name: project?.name ?? name,
    type: kind,
    ...(topic !== undefined && { topic }),
    ...(slowModeSeconds !== undefined && { slow_seconds: slowModeSeconds }),
    ...(category !== undefined && { category }),
    ...(channel.private !== undefined && { private: channel.private }),
    ...(order !== undefined && { position: order }),
    ...(tags && { tags }),
    ...(mark && { mark }),
    ...(project && {
      bot_project: true,
      bot_paused: false,
      bot_archived: archived || project.state === 'archived',
    }),
  }
}
