import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { expect, onTestFinished, test } from 'vitest'
import { callContract } from '#frontend/live/contract-call.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'

const WRITERS = 10
const KILLED_AFTER = 200

test('a backend killed in the middle of writes has every answered one, once', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'crash-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const start = async (): Promise<[ChildProcess, string]> => {
    const script = fileURLToPath(new URL('testing/backend-process.ts', import.meta.url))
    const child = fork(script, [join(folder, 'data.jsonl')], { execArgv: ['--import', 'tsx'] })
    onTestFinished(() => void child.kill('SIGKILL'))
    const [url] = await once(child, 'message')
    return [child, String(url)]
  }

  const [first, url] = await start()
  const person = { email: 'ann@example.com', username: 'ann', password: 'password' }
  const signedUp = await fetch(`${url}/api/auth/sign-up/email`, { method: 'POST', body: JSON.stringify(person) })
  const token = signedUp.headers.get('set-auth-token') ?? ''
  const before = createModuleClient({ baseUrl: url, token })
  const { id: serverId } = await callContract(before, server, 'create', { name: 'Garden club', clientKey: 'k' })
  const [general] = (await callContract(before, channel, 'list', { serverId })).items
  const placeId = `channel:${general?.id}` as const

  const answered = new Map<string, string>()
  const send = async (client: typeof before, key: number) => {
    const text = `Message ${key}`
    const sent = await callContract(client, message, 'send', { placeId, text, clientKey: String(key) })
    if (answered.size === KILLED_AFTER) first.kill('SIGKILL')
    expect(sent.id).toBe(answered.get(text) ?? sent.id)
    answered.set(text, sent.id)
  }
  let begun = 0
  const writeOn = async () => {
    for (;;) await send(before, begun++)
  }
  await Promise.allSettled(Array.from({ length: WRITERS }, writeOn))
  expect(answered.size).toBeGreaterThanOrEqual(KILLED_AFTER)
  const keys = Array.from({ length: begun }, (_, key) => key)

  const [, again] = await start()
  const after = createModuleClient({ baseUrl: again, token })
  const stored = async () => {
    const texts: string[] = []
    for (let before: string | undefined, more = true; more;) {
      const page = await callContract(after, message, 'list', { placeId, limit: 200, before })
      texts.push(...page.items.map(row => (row.type === 'message' ? row.message.text : '')))
      before = page.next
      more = before !== undefined
    }
    return texts
  }
  expect(await stored()).toEqual(expect.arrayContaining([...answered.keys()]))
  // Whoever got no answer sends again.
  await Promise.all(keys.map(key => send(after, key)))
  expect((await stored()).sort()).toEqual(keys.map(key => `Message ${key}`).sort())
}, 120_000) // a busy machine takes long to start two of them
