import { z } from '#core/zod.ts'
import { callContract } from '#frontend/live/contract-call.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import type { Fetch } from '#live/read-stream.ts'
import { account } from '#modules/account/contract.ts'
import { readReceived } from '#src/lib/received-json.ts'
import { fromBackend, signedInUser } from '#src/lib/session-answer.ts'

/** Who is signed in, as the page remembers it. */
export type BootstrapSession = z.output<typeof BootstrapSession>
export const BootstrapSession = z.object({
  profileId: z.string().min(1),
  authId: z.string().min(1),
  name: z.string(),
  isGuest: z.boolean().optional(),
  isOperator: z.boolean().optional(),
})

export type SignedIn = {
  readonly person: BootstrapSession
  /** What the backend sent along for the first screens. */
  readonly answer: Readonly<Record<string, unknown>>
  readonly askedAt: number
}

const bootstrapAnswer = z.looseObject({
  authId: z.string().min(1),
  isOperator: z.boolean().optional(),
  profile: z.looseObject({ id: z.string().min(1), name: z.string(), isGuest: z.boolean().optional() }),
})

/**
 * Asks the backend who is signed in; nothing means nobody. Everything else than a clear answer throws: a backend that
 * restarts must sign nobody out.
 */
export async function findSignedIn(request: Fetch): Promise<SignedIn | undefined> {
  const ask: Fetch = async (path, init) => fromBackend(await request(path, init))
  const askedAt = Date.now()
  const bootstrap = await request('/api/bootstrap', {}) // where it is kept back, the session itself still tells
  if (bootstrap.status === 401 && (await fromBackend(bootstrap))) return undefined
  const answer = bootstrap.ok ? bootstrapAnswer.safeParse(readReceived(await bootstrap.text())).data : undefined
  if (answer) {
    const { authId, isOperator, profile } = answer
    const { id, name, isGuest } = profile
    return { person: { profileId: id, authId, name, isGuest, isOperator }, answer, askedAt }
  }

  const user = await signedInUser(await ask('/api/auth/get-session', {}))
  if (!user) return undefined
  const { id: authId } = user
  const client = createModuleClient({ baseUrl: '', fetch: ask })
  const found = await callContract(client, account, 'lookup', { authId })
  const profile = await callContract(client, account, 'get', { id: found?.id ?? authId })
  const { id, name, isGuest } = profile
  return { person: { profileId: id, authId, name, isGuest }, answer: { profile }, askedAt }
}
