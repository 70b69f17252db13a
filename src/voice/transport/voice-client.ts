import type { CommandInput, CommandOutput } from '#core/command-types.ts'
import { consequenceOf } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { attachRequestId } from '#frontend/live/contract-call.ts'
import { voice } from '#modules/voice/contract.ts'
import { askInTime } from '#src/backend/ask-in-time.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { readReceived } from '#src/lib/received-json.ts'
import { fromBackend } from '#src/lib/session-answer.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

type VoiceClientOptions = {
  readonly baseUrl?: string
  readonly rpcPrefix?: string
  readonly sfuPrefix?: string
  readonly fetch?: typeof fetch
  readonly headers?: Readonly<Record<string, string>>
}

const METHODS = [
  'join',
  'leave',
  'updateMedia',
  'roster',
  'myModeration',
  'moderate',
  'move',
  'ackMove',
  'disconnect',
  'ring',
  'decline',
  'roomState',
  'usage',
  'sfuTracks',
] as const
type Method = (typeof METHODS)[number]

type Commands = {
  readonly [Name in Method]: (input: CommandInput<typeof voice, Name>) => Promise<CommandOutput<typeof voice, Name>>
}
export type VoiceClient = Commands & {
  /** Where the voice server is. */
  readonly sfuEndpoint: string
  readonly fetchIceServers: () => Promise<readonly RTCIceServer[]>
}

/** A refusal of a voice command, as the backend gives it. */
export class VoiceRpcError extends Error {
  override readonly name = 'VoiceRpcError'
  readonly status: number
  readonly code: string

  constructor(status: number, code: string, message: string) {
    super(message)
    this.status = status
    this.code = code
  }
}

/** The client for the backend of this page. */
export const appVoiceClient = (): VoiceClient => createVoiceClient({ baseUrl: backendUrl('') })

export function createVoiceClient(options: VoiceClientOptions = {}): VoiceClient {
  const {
    baseUrl = '',
    rpcPrefix = '/orpc',
    sfuPrefix = '/api/voice/sfu',
    headers,
    fetch: send = fetchInSession,
  } = options
  const rpcEndpoint = joined(baseUrl, rpcPrefix)
  const sfuEndpoint = joined(baseUrl, sfuPrefix)

  const call = (command: Method, input: unknown) =>
    onceAgreed(consequenceOf(voice.commands[command], input), () => ask(command, input))

  async function ask(command: Method, input: unknown): Promise<unknown> {
    const { effect, output } = voice.commands[command]
    const request = JSON.stringify(attachRequestId(effect, input))
    const post = async (signal: AbortSignal) =>
      fromBackend(
        await send(`${rpcEndpoint}/voice/${command}`, {
          method: 'POST',
          credentials: 'include',
          headers: { 'content-type': 'application/json', ...headers },
          body: request,
          signal,
        }),
      )
    const answer = await askInTime(post).catch((error: Error) => {
      throw error.name === 'NoAnswerError' ? error.cause : error // callers tell failures of the network by themselves
    })
    const body = await jsonOf(answer)
    if (answer.ok) return output.parse(body)
    const { code, message, error, errorCode, errorDescription } = errorBody(body)
    throw new VoiceRpcError(
      answer.status,
      code ?? error?.code ?? errorCode ?? UNNAMED,
      message ?? error?.message ?? errorDescription ?? `Voice command ${command} failed (${answer.status})`,
    )
  }

  async function fetchIceServers() {
    const answer = await send(`${sfuEndpoint}/generate-ice-servers`, { credentials: 'include', headers })
    const body = await jsonOf(answer)
    if (answer.ok) return IceAnswer.parse(body).iceServers
    const { error, errorCode, errorDescription } = errorBody(body)
    throw new VoiceRpcError(
      answer.status,
      error?.code ?? errorCode ?? UNNAMED,
      error?.message ?? errorDescription ?? 'Voice signaling is unavailable',
    )
  }

  const commands = METHODS.map(command => [command, (input: unknown) => call(command, input)] as const)
  return { ...(Object.fromEntries(commands) as unknown as Commands), sfuEndpoint, fetchIceServers }
}

const UNNAMED = 'REQUEST_FAILED'

const text = z.string().min(1)
const IceAnswer = z.object({
  iceServers: z.array(
    z.object({
      urls: z.union([text, z.array(text).min(1)]),
      username: text.optional(),
      credential: text.optional(),
    }),
  ),
})

const ErrorBody = z.object({
  code: z.string().optional(),
  message: z.string().optional(),
  errorCode: z.string().optional(),
  errorDescription: z.string().optional(),
  error: z.object({ code: z.string().optional(), message: z.string().optional() }).optional(),
})
const errorBody = (body: unknown) => ErrorBody.safeParse(body).data ?? {}

const jsonOf = async (answer: Response) => readReceived(await answer.text().catch(() => ''))
const joined = (base: string, prefix: string) => base.replace(/\/$/, '') + prefix.replace(/\/$/, '')
