import type { ContinueSource } from '#src/navigation/dialog-request.ts'
import { APP_SCHEME } from '#src/navigation/app-links.ts'

/** The longest name that a project can have. */
const MAX_PROJECT_NAME = 100

type Conversation = {
  /** Direct chats have none. */
  readonly serverId?: string
  readonly serverName?: string
  readonly channelId: string
  /** Of the channel, the group or the other person. */
  readonly name: string
  readonly dm?: 'person' | 'group'
  /** Of a channel that only some see. */
  readonly isPrivate?: boolean
}

/** What a conversation hands to the project in which it is carried on. */
export function continueSource({
  serverId = 'dms',
  serverName,
  channelId,
  name,
  dm,
  isPrivate = false,
}: Conversation): ContinueSource {
  const names = {
    person: { name: `my chat with ${name}`, projectName: `Chat with ${name}` },
    group: { name: `the group chat ${name}`, projectName: name },
    channel: { name: `#${name}`, projectName: name },
  }[dm ?? 'channel']
  return {
    channelId,
    name: names.name,
    link: `${APP_SCHEME}channels/${serverId}/${channelId}`,
    projectName: Array.from(names.projectName).slice(0, MAX_PROJECT_NAME).join(''),
    ...(serverName !== undefined && { serverName }),
    ...((dm || isPrivate) && { isPrivate: true }),
  }
}
