import { randomId } from '#core/random-id.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { refusalOf, sessionCall } from './session-call.ts'
import type { SessionFile } from './session-items.ts'
import type { PolledPort, StreamPort } from './session-port.ts'

// The same id always gives the same port: with a new one a screen would begin to follow its session anew.

const threads = new Map<string, StreamPort>()
const coordinators = new Map<string, PolledPort>()
const setups = new Map<string, PolledPort>()

function remembered<Port>(ports: Map<string, Port>, id: string, make: () => Port): Port {
  const port = ports.get(id) ?? make()
  ports.set(id, port)
  return port
}

const NOT_SENT = 'The message didn’t go out.'

/** The run of a thread. */
export const threadSessionPort = (threadId: string, projectId: string): StreamPort =>
  remembered(threads, threadId, () => ({
    stream: { url: backendAddress(`/streams/session/${encodeURIComponent(threadId)}`), key: `session:${threadId}` },
    async send(text, messageId, files) {
      const attached = files.length > 0 && { projectId, ...sentFiles(files) }
      const answer = await sessionCall('send', { threadId, text, messageId, ...attached })
      if (!answer.ok) throw new Error(NOT_SENT)
    },
  }))

/** The session of a project's coordinator. */
export const coordinatorSessionPort = (projectId: string): PolledPort =>
  remembered(coordinators, projectId, () =>
    polledPort({
      key: `session:${projectId}`,
      address: { projectId },
      notStarted: 'The coordinator couldn’t start.',
      failure: async (_, text) => new Error(text),
    }),
  )

/** The making of a bot, or its changing. */
export type BotSetup = {
  readonly id: string
  /** For which place the bot is made. */
  readonly placeId?: string
  readonly editing?: {
    readonly id: string
    readonly name: string
    readonly job?: string
    readonly personality?: string
    readonly face?: string
  }
}

export const botSetupSessionPort = ({ id, placeId, editing }: BotSetup): PolledPort =>
  remembered(setups, id, () =>
    polledPort({
      address: { setup: { id, placeId } },
      start: { setup: { id, placeId, editing } },
      takesFiles: false,
      notStarted: 'Couldn’t start bot setup.',
      failure: refusalOf,
    }),
  )

/** Lets a coordinator that is stuck carry on. Its session hides the message. */
export async function restartCoordinator(projectId: string): Promise<void> {
  const text = 'The coordinator was restarted. Carry on from where the project stands.'
  const answer = await sessionCall('restart', { projectId, text, messageId: `restart:${projectId}:${randomId()}` })
  if (!answer.ok) throw await refusalOf(answer, 'Couldn’t restart the coordinator. Try again.')
}

type PolledSession = Pick<PolledPort, 'key'> & {
  /** Names the session in each call. */
  readonly address: object
  /** What its start says, when that is more. */
  readonly start?: object
  readonly takesFiles?: boolean
  readonly notStarted: string
  readonly failure: (answer: Response, text: string) => Promise<Error>
}

function polledPort({
  key,
  address,
  start = address,
  takesFiles = true,
  notStarted,
  failure,
}: PolledSession): PolledPort {
  let hasStarted = false
  return {
    key,
    async follow(from, signal) {
      const answer = await sessionCall('events', { ...address, from }, signal)
      return answer.ok ? answer.body : null
    },
    async send(text, messageId, files) {
      if (!hasStarted) {
        const answer = await sessionCall('start', start)
        if (!answer.ok) throw await failure(answer, notStarted)
        hasStarted = true
      }
      const attached = takesFiles && files.length > 0 && sentFiles(files)
      const answer = await sessionCall('send', { ...address, text, messageId, ...attached })
      if (answer.ok) return
      hasStarted = false
      throw await failure(answer, NOT_SENT)
    },
    async stop() {
      await sessionCall('stop', address)
    },
  }
}

/** The backend knows the rest of an uploaded file. */
const sentFiles = (files: readonly SessionFile[]) => ({
  files: files.map(({ key, name, width, height }) => ({ key, name, width, height })),
})
