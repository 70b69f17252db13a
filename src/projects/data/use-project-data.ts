import { useMemo, useState } from 'react'
import type { Bot } from '#modules/bot/data.ts'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import { botRecords } from '#modules/bot/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import type { Project } from '#modules/project/data.ts'
import { projectRecords } from '#modules/project/records.ts'
import { areAllPaused, lastingTriggers } from '#modules/trigger/data.ts'
import { triggerRecords } from '#modules/trigger/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { refetchAll } from '#src/places/directory/directory-query.ts'
import { placeLocalId } from '#src/places/directory/place-id.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { rememberPaused, tasksToResume } from './paused-tasks.ts'

type ProjectSource = {
  /** The project's id is its channel's. */
  readonly groupId: string
  readonly serverId?: string
  readonly viewerId?: string
  readonly canManageServer: boolean
  /** Its goal until the channel tells. */
  readonly fallbackPurpose: string
}

export type LoadedProject = {
  readonly canEdit: boolean
  readonly canManage: boolean
  readonly canRunWork: boolean
  readonly paused: boolean
  /** Not when all that is paused is the only scheduled task, which somebody may have switched off by itself. */
  readonly tasksPaused: boolean
  /** That a pause would stop. */
  readonly hasTasks: boolean
  readonly purpose: string
  readonly serverId?: string
  /** The project's bots. */
  readonly team: readonly { readonly id: string; readonly name: string }[]
}

export type ProjectData = {
  /** Absent until it is read, null when there is none for the viewer. */
  readonly loaded?: LoadedProject | null
  /** A read that may still succeed. */
  readonly error?: Error
  readonly refetch: () => Promise<void>
  readonly saveGoal: (goal: string) => Promise<void>
  readonly setArchived: (archived: boolean) => Promise<void>
  /** Pauses or resumes all that the project does by itself. */
  readonly setPaused: (paused: boolean) => Promise<void>
}

const MAX_BOTS = 100
const MAX_TRIGGERS = 200
/** The outcome is waited for, so nothing is stored for later. */
const now = { direct: true } as const

/** What the workspace needs to know of a project besides its threads. */
export function useProjectData(source: ProjectSource): ProjectData {
  const { groupId: id, serverId, viewerId } = source
  const place = { id, ...(serverId && { serverId }) }
  const project = useNativeView(projectRecords, 'get', { id })
  const channel = useNativeView(channelRecords, 'get', place)
  const botPage = useNativeView(botRecords, 'listInPlace', { placeId: id, limit: MAX_BOTS })
  const triggerList = useNativeView(triggerRecords, 'listForPlace', { placeId: id, limit: MAX_TRIGGERS })
  const { data: record, error } = project
  const bots = botPage.data?.items ?? none
  const triggers = triggerList.data ?? none
  const refetch = refetchAll(project, channel, botPage, triggerList)

  const channels = useRecords(channelRecords).commands
  const botCommands = useRecords(botRecords).commands
  const triggerCommands = useRecords(triggerRecords).commands
  /** The backend has no word for a project without tasks that was paused. */
  const [pausedHere, setPausedHere] = useState(false)

  const { canManageServer, fallbackPurpose } = source
  const isMuted = useIsTimedOut()
  const loaded = useMemo(() => {
    if (!record) return isUnavailable(error) ? null : undefined
    const tasks = lastingTriggers(triggers)
    const isPaused = areAllPaused(triggers) || (pausedHere && tasks.length === 0)
    const isOneTask = !pausedHere && tasks.length === 1 && !bots.some(({ paused }) => paused)
    const canEdit = !isMuted && (canManageServer || mayWrite(record, viewerId))
    return {
      canEdit,
      canManage: canEdit,
      canRunWork: canEdit && record.state === 'active',
      paused: isPaused,
      tasksPaused: isPaused && !isOneTask,
      hasTasks: tasks.length > 0,
      purpose: channel.data?.topic ?? fallbackPurpose,
      serverId: channel.data?.serverId ?? serverId,
      team: teamOf(record, bots),
    }
  }, [
    record,
    error,
    channel.data,
    bots,
    triggers,
    pausedHere,
    canManageServer,
    isMuted,
    fallbackPurpose,
    serverId,
    viewerId,
  ])

  return {
    loaded,
    error: record || isUnavailable(error) ? undefined : error,
    refetch,
    async saveGoal(topic) {
      await settleCommand(channels.setTopic({ ...place, topic }, { ...now, replaces: channel.data }))
    },
    async setArchived(archived) {
      await settleCommand(channels.archive({ ...place, archived }, now))
    },
    async setPaused(paused) {
      const changed = paused
        ? triggers.filter(({ state }) => state === 'on').map(task => triggerCommands.pause({ id: task.id }, now).result)
        : tasksToResume(id, triggers).map(task => triggerCommands.turnOn({ id: task.id }, now).result)
      // A pause holds for a bot wherever it is, so those from elsewhere go on.
      const meant = bots.filter(({ placeId }) => !paused || placeLocalId(placeId) === id)
      const told = meant.map(async bot => {
        const result = await botCommands.pause({ id: bot.id, paused }, now).result
        // Only who made a bot may pause it. That doesn't keep the project from pausing.
        return result.ok || (bot.makerId !== viewerId && isRefusal(result.error)) ? undefined : result
      })
      const settled = await Promise.all(changed)
      if (paused && settled.length > 0)
        rememberPaused(
          id,
          settled.flatMap(result => (result.ok ? [result.value] : [])),
          triggers,
        )
      const failed = [...settled, ...(await Promise.all(told))].find(result => result && !result.ok)
      if (failed && !failed.ok) throw failed.error
      setPausedHere(paused)
      await refetch()
    },
  }
}

const none: readonly never[] = []

/** People who aren't listed see the project through its server, and the backend checks what they do. */
function mayWrite({ members }: Project, viewerId: string | undefined): boolean {
  const viewer = members.find(({ id }) => id === viewerId)
  return viewer === undefined || viewer.rights.includes('write')
}

const teamOf = ({ members }: Project, bots: readonly Bot[]) =>
  members
    .filter(({ kind }) => kind === 'bot')
    .map(({ id }) => ({ id, name: bots.find(bot => bot.id === id)?.name ?? id }))
