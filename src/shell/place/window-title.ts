import type { ServerPage } from '#src/navigation/place-ref.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'

const APP_NAME = 'harborloom'
const pageTitles: Readonly<Record<ServerPage, string>> = { cards: 'Cards', changes: 'Changes', health: 'Main health' }

type Titled = {
  readonly sid?: string
  readonly cid?: string
  readonly serverName?: string
  readonly channelName?: string
  /** The channel is a project's. */
  readonly project?: boolean
  readonly dmName?: string
}

export function windowTitle(place: Titled): string {
  const title = titleOf(place)
  return title ? `${title} — ${APP_NAME}` : APP_NAME
}

function titleOf({ sid, cid, serverName, channelName, project, dmName }: Titled) {
  if (sid === 'dms') return dmName || 'Direct messages'
  if (!serverName) return undefined
  if (isServerPage(cid)) return `${pageTitles[cid]} · ${serverName}`
  if (!channelName) return serverName
  return `${project ? '' : '#'}${channelName} · ${serverName}`
}
