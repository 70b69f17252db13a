import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll } from 'vitest'
import type { CommandArguments, CommandName } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import { callContract } from '#frontend/live/contract-call.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import { account } from '#modules/account/contract.ts'
import type { Role } from '#modules/member/data.ts'
import { startBackend } from '../backend.ts'
import type { Mail } from '../people/codes.ts'
import { changingRights } from '../places/changing-rights.ts'
import { addMember } from '../places/members.ts'

export type Person = Awaited<ReturnType<Awaited<ReturnType<typeof startTestBackend>>['signUp']>>

/** A backend of a test file's own, on free ports and with empty data. */
export async function startTestBackend() {
  const folder = await mkdtemp(join(tmpdir(), 'backend-'))
  const mails: Mail[] = []
  const backend = await startBackend({
    file: join(folder, 'data.jsonl'),
    pages: join(folder, 'pages'),
    releases: join(folder, 'releases'),
    pace: 0.01,
    onMail: mail => mails.push(mail),
  })
  let stopped: Promise<void> | undefined
  const stop = () => (stopped ??= backend.stop())
  afterAll(async () => {
    await stop()
    await rm(folder, { recursive: true })
  })

  const post = (path: string, body: unknown, token?: string) =>
    fetch(backend.url + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
      body: JSON.stringify(body),
    })

  /** A new person with the password "password", who calls commands through the product's own client. */
  async function signUp(name: string, email = `${name}@example.com`) {
    const answer = await post('/api/auth/sign-up/email', { email, username: name, password: 'password' })
    const token = answer.headers.get('set-auth-token') ?? ''
    const client = createModuleClient({ baseUrl: backend.url, token })
    const known = await callContract(client, account, 'lookup', { name })
    return {
      id: known?.id ?? '',
      name,
      token,
      call: <C extends Contract, Name extends CommandName<C>>(
        contract: C,
        command: Name,
        ...input: CommandArguments<C, Name>
      ) => callContract(client, contract, command, ...input),
    }
  }

  const letIn = (serverId: string, person: { id: string }, roles?: Role[]) =>
    backend.change(change =>
      changingRights(change, serverId, () => addMember(change, serverId, person.id, roles && { roles })),
    )

  return { ...backend, stop, folder, mails, post, signUp, letIn }
}
