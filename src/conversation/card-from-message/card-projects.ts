import type { Project } from '#modules/project/data.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'
import type { ServerChannel } from '#src/places/directory/use-all-channels.ts'

/** A project that can take a card. */
export type CardProject = {
  readonly id: string
  readonly name: string
  readonly serverId?: string
  readonly serverName?: string
}

export type CardServer = {
  readonly _id: string
  readonly name: string
  readonly channels: readonly ChatNativeChannel[]
}

const isOpenProject = ({ bot_project, bot_archived, type }: ChatNativeChannel) =>
  bot_project === true && !bot_archived && type === 'text'

export const openProjectsOf = ({ channels }: CardServer): readonly string[] =>
  channels.filter(isOpenProject).map(({ _id }) => _id)

const mayWrite = ({ members }: Project, viewerId: string) =>
  members.some(({ id, rights }) => id === viewerId && rights.includes('write'))

/** The projects of a server in which the viewer may make cards. */
export const projectsOfServer = (
  projects: readonly Project[],
  server: CardServer,
  viewerId: string,
  managesServer: boolean,
): CardProject[] =>
  projects.flatMap(project => {
    const channel = server.channels.find(({ _id }) => _id === project.id)
    if (project.state !== 'active' || !channel || !isOpenProject(channel)) return []
    if (!managesServer && !mayWrite(project, viewerId)) return []
    return [{ id: project.id, name: channel.name || project.name, serverId: server._id, serverName: server.name }]
  })

/** Those of all servers. A project whose channel isn't known is called by its own name. */
export const projectsOfViewer = (
  projects: readonly Project[],
  channels: readonly ServerChannel[],
  viewerId: string,
): CardProject[] =>
  projects
    .filter(project => project.state === 'active' && mayWrite(project, viewerId))
    .map(({ id, name }) => {
      const channel = channels.find(known => known._id === id && isOpenProject(known))
      if (!channel) return { id, name }
      return { id, name: channel.name, serverId: channel.server_id, serverName: channel.server_name }
    })
