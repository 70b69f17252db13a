import type { Trigger } from '#modules/trigger/data.ts'
import { makerLeftReason } from '#modules/trigger/data.ts'
import { getRemembered, remember } from '#src/host/remembered.ts'

/** What is paused together reaches the backend within so long of each other. */
const TOGETHER_MS = 3_000

type Paused = Pick<Trigger, 'id' | 'updatedAt'>

const keptUnder = (projectId: string) => `paused-tasks:${projectId}`

/** When each was switched off. */
const rememberedTasks = (projectId: string): ReadonlyMap<string, string> =>
  new Map(
    getRemembered(keptUnder(projectId))
      .split('\n')
      .map(line => [line.slice(0, line.indexOf(' ')), line.slice(line.indexOf(' ') + 1)]),
  )

/**
 * Remembers what the pause of a project has switched off. `before` are its tasks as they were: what an earlier pause
 * switched off still counts, since that one, or a resume, may have gone only halfway.
 */
export function rememberPaused(projectId: string, tasks: readonly Paused[], before: readonly Paused[]): void {
  const remembered = rememberedTasks(projectId)
  const stillOff = before.filter(({ id, updatedAt }) => remembered.get(id) === updatedAt)
  remember(keptUnder(projectId), [...stillOff, ...tasks].map(({ id, updatedAt }) => `${id} ${updatedAt}`).join('\n'))
}

/** What comes back on with the project. What somebody had switched off before stays off. */
export function tasksToResume(projectId: string, triggers: readonly Trigger[]): readonly Trigger[] {
  // Whose maker has left stays paused: resumed, it would act for whoever resumes it.
  const paused = triggers.filter(({ state, reason }) => state === 'paused' && reason !== makerLeftReason)
  const remembered = rememberedTasks(projectId)
  // Else it was paused again since, by somebody else or on another computer.
  const isCurrent = paused.some(({ id, updatedAt }) => remembered.get(id) === updatedAt)
  return isCurrent ? paused.filter(({ id }) => remembered.has(id)) : lastPausedTogether(paused)
}

function lastPausedTogether(paused: readonly Trigger[]): readonly Trigger[] {
  const latestFirst = paused.toSorted((a, b) => b.updatedAt.localeCompare(a.updatedAt))
  const end = latestFirst.findIndex(({ updatedAt }, at) => {
    const later = latestFirst[at - 1]
    return later && Date.parse(later.updatedAt) - Date.parse(updatedAt) > TOGETHER_MS
  })
  return end < 0 ? latestFirst : latestFirst.slice(0, end)
}
