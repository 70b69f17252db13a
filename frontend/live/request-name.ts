import type { Contract } from '#core/contract.ts'
import { isRecord } from '#core/json-schema.ts'
import { randomId } from '#core/random-id.ts'
import { stableJson } from '#core/stable-json.ts'
import { RpcError } from './rpc-error.ts'

/** Who comes back to it after so long means something new. */
const ASKED_AGAIN_MS = 10 * 60_000

/** A request on its way, with the id by which the backend recognises a repeated one. */
type NamedRequest = {
  readonly id: string
  /** Gives the answer back. */
  readonly hear: <Answer>(answer: Promise<Answer>) => Promise<Answer>
}

/** What these take away may be made anew, and the backend would say that it was made before. */
const TAKES_AWAY = /^(?:archive|delete|remove)/

/** What was asked for last with each command at each place, until it is answered. */
const unanswered = new Map<string, { readonly asked: string; readonly id: string; readonly at: number }>()

/**
 * Names a request by what it asks for. The same again means the same deed for as long as there is no answer, also in a
 * form that was opened anew or after an answer that was lost, and the backend does it once. After an answer it is a new
 * deed.
 */
export function nameRequest(name: string, input: unknown) {
  const places = isRecord(input) ? Object.entries(input).filter(([field]) => field.endsWith('Id')) : []
  const key = stableJson([name, places])
  const asked = stableJson(input ?? {})
  const last = unanswered.get(key)
  const isSame = last?.asked === asked && Date.now() - last.at < ASKED_AGAIN_MS
  const request = isSame ? last : { asked, id: randomId(), at: Date.now() }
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

/**
 * Names a call of a command. What brings something into a state gets a new id each time: it may have been changed back
 * since, and what the backend recognises it doesn't do again.
 */
export function nameCall({ name, commands }: Contract, command: string, input: unknown): NamedRequest {
  if (commands[command]?.makesMore) return nameRequest(`${name}.${command}`, input)
  if (TAKES_AWAY.test(command)) unanswered.clear()
  return { id: randomId(), hear: answer => answer }
}
