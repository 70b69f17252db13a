import { type Contract, isDoneOnce } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import { stableJson } from '#core/stable-json.ts'
import { perSession } from '#src/lib/session-scope.ts'
import { RpcError } from './rpc-error.ts'

/** Who comes back to it after so long means something new. */
const ASKED_AGAIN_MS = 10 * 60_000

/** A request on its way, with the id by which the backend recognises a repeated one. */
type NamedRequest = {
  readonly id: string
  /** Gives the answer back. */
  readonly hear: <Answer>(answer: Promise<Answer>) => Promise<Answer>
}

type Asked = {
  readonly makes: string
  readonly ids: ReadonlyMap<string, unknown>
  /** All of it, to know the same again. */
  readonly asked: string
  readonly id: string
  readonly at: number
}

/** What was asked for last with each command at each place, until it is answered. */
const allUnanswered = perSession(() => new Map<string, Asked>())

/**
 * Names a request by what it asks for. The same again means the same deed for as long as there is no answer, also in a
 * form that was opened anew or after an answer that was lost, and the backend does it once. After an answer it is a new
 * deed. `makes` is the command that makes the same kind of thing.
 */
export function nameRequest(name: string, input: unknown, makes = name) {
  const ids = idsIn(input)
  const key = stableJson([name, [...ids].filter(([field]) => field !== 'id')])
  const asked = stableJson(input ?? {})
  const unanswered = allUnanswered()
  const last = unanswered.get(key)
  const isSame = last?.asked === asked && Date.now() - last.at < ASKED_AGAIN_MS
  const request = isSame ? last : { makes, ids, asked, id: randomId(), at: Date.now() }
  unanswered.set(key, request)
  const forget = () => {
    if (unanswered.get(key) === request) unanswered.delete(key)
  }
  return {
    id: request.id,
    forget,
    async hear<Answer>(answer: Promise<Answer>): Promise<Answer> {
      try {
        const value = await answer
        forget()
        return value
      } catch (error) {
        if (error instanceof RpcError && error.status < 500) forget()
        throw error
      }
    },
  }
}

/** One deed of several steps: when a later one fails, and the same is asked for again, the first isn't done twice. */
export async function inSteps<Answer>(
  name: string,
  input: object,
  work: (requestId: string) => Promise<Answer>,
): Promise<Answer> {
  const { id, forget } = nameRequest(name, input)
  const answer = await work(id)
  forget()
  return answer
}

/** Names a call of a command. What the backend recognises it doesn't do again. */
export const nameCall = (contract: Contract, command: string, input: unknown): NamedRequest =>
  isDoneOnce(contract, command)
    ? nameRequest(`${contract.name}.${command}`, input)
    : { id: randomId(), hear: answer => answer }

/**
 * Hears of each command that is asked for. What it takes away may be what was made without an answer: whoever asks for
 * the same again wants it anew, and the backend would only say that it was made before.
 */
export function letMakeAnew({ name, commands }: Contract, command: string, input: unknown) {
  const made = commands[command]?.takesAway?.map(maker => `${name}.${maker}`)
  if (!made) return
  const ids = idsIn(input)
  const unanswered = allUnanswered()
  for (const [key, request] of unanswered) {
    const isElsewhere = [...request.ids].some(([field, id]) => ids.has(field) && ids.get(field) !== id)
    if (made.includes(request.makes) && !isElsewhere) unanswered.delete(key)
  }
}

const idsIn = (input: unknown): ReadonlyMap<string, unknown> =>
  new Map(isRecord(input) ? Object.entries(input).filter(([field]) => /^id$|Id$/.test(field)) : [])
