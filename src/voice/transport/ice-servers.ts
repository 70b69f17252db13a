import { z } from '#core/zod.ts'
import { messageOf } from './sfu-fetch-guard.ts'
import { sfuHttpError } from './voice-join-error.ts'

/** Refusals that concern the person; without the servers a call may still connect. */
const REFUSED = new Set([401, 403, 503])

/** The servers that help to connect through networks that don't let calls pass. */
export async function askIceServers(
  prefix: string,
  send: typeof fetch,
  headers?: Readonly<Record<string, string>>,
): Promise<readonly RTCIceServer[]> {
  const answer = await send(`${prefix}/generate-ice-servers`, { headers }).catch(() => undefined)
  if (!answer) return []
  if (REFUSED.has(answer.status)) throw sfuHttpError(answer.status, await messageOf(answer), '')
  if (!answer.ok) return []
  return Answer.safeParse(await answer.json().catch(() => null)).data?.iceServers ?? []
}

const Answer = z.object({
  iceServers: z.array(
    z.object({
      urls: z.union([z.string(), z.array(z.string())]),
      username: z.string().optional(),
      credential: z.string().optional(),
    }),
  ),
})
