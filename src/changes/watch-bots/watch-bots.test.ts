import { expect, test, vi } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { addWatchBot, type WatchBotSurroundings } from './add-watch-bot.ts'
import { pickHelperBot } from './pick-helper-bot.ts'
import { watchBotPresets } from './watch-bot-presets.ts'

vi.stubGlobal('navigator', { onLine: true })

const aBot = (name: string, job = '', paused = false) => ({ id: name, name, job, paused })

test.each([
  ['a name wins over a job', [aBot('Scout', 'Does code review'), aBot('Reviewer')], undefined, 'Reviewer'],
  ['the preferred one', [aBot('Reviewer'), aBot('Scout')], 'Scout', 'Scout'],
  ['not while it is paused', [aBot('Reviewer'), aBot('Scout', '', true)], 'Scout', 'Reviewer'],
  ['whole words only', [aBot('Scout', 'Reads reviews')], 'gone', undefined],
])('helper: %s', (_, bots, preferred, name) => {
  expect(pickHelperBot(bots, 'reviewer', preferred)?.name).toBe(name)
})

test('a Reviewer whose job tells of the SRE is none', () => {
  const reviewer = { ...aBot('Reviewer'), job: watchBotPresets.reviewer.job }
  expect(pickHelperBot([reviewer], 'sre')).toBeUndefined()
})

type Answer = { readonly ok: boolean; readonly value?: unknown; readonly error?: Error }
const command = (answer: Answer) => vi.fn((_input: object, _options?: object) => ({ result: Promise.resolve(answer) }))

function surroundings(made: Answer, triggered: Answer = { ok: true }) {
  const create = command(made)
  const pause = command({ ok: true, value: { id: 'b1', name: 'SRE' } })
  const wake = command(triggered)
  const toaster = { success: vi.fn(), error: vi.fn() }
  const given = {
    serverId: 's1',
    projectIds: ['p1', 'p2'],
    botCommands: { create, pause },
    triggerCommands: { create: wake },
    refetch: vi.fn(async () => {}),
    toaster,
  } as unknown as WatchBotSurroundings
  return { given, create, pause, wake, toaster }
}
const made = (paused?: boolean) => ({ ok: true, value: { id: 'b1', name: 'SRE', paused } })

test('an SRE watches the server and its projects, and wakes by the clock', async () => {
  const { given, create, wake, pause, toaster } = surroundings(made())
  await addWatchBot('sre', given)
  expect(create.mock.calls[0]).toMatchObject([{ placeId: 'p1' }, { requestId: 'watch-bot:sre:s1' }])
  expect(wake.mock.calls.map(([, options]) => options)).toMatchObject([
    { requestId: 'watch-trigger:sre:server:s1:b1' },
    { requestId: 'watch-trigger:sre:p1:b1' },
    { requestId: 'watch-trigger:sre:p2:b1' },
    { requestId: 'watch-timer:sre:server:s1:b1' },
  ])
  for (const [input] of wake.mock.calls) expect(trigger.commands.create.input.safeParse(input).error).toBeUndefined()
  expect(wake.mock.calls[3]?.[0]).toMatchObject({ kind: 'schedule', name: 'Main health pulse' })
  expect(toaster.success).toHaveBeenCalledWith('SRE is watching main health on deploys and every 30 minutes.')
  expect([pause, toaster.error].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
})

test('one that was dismissed is made anew', async () => {
  const { given, create, pause, toaster } = surroundings(made())
  pause.mockReturnValueOnce({ result: Promise.resolve({ ok: false, error: new RpcError('NOT_FOUND', 'Gone', 404) }) })
  await addWatchBot('sre', given)
  expect(create.mock.calls.map(([, options]) => options)).toMatchObject([
    { requestId: 'watch-bot:sre:s1' },
    { requestId: 'watch-bot:sre:s1:b1' },
  ])
  expect(toaster.success).toHaveBeenCalledOnce()
})

test('a paused bot is woken; wake-ups that fail are told; a refusal stops it all', async () => {
  const paused = surroundings(made(true), { ok: false, error: new Error('No') })
  await addWatchBot('reviewer', paused.given)
  expect(paused.pause.mock.calls[0]?.[0]).toEqual({ id: 'b1', paused: false })
  expect([paused.toaster.success, paused.toaster.error].map(({ mock }) => mock.calls.length)).toEqual([1, 1])

  const refused = surroundings({ ok: false, error: new Error('Not here') })
  await addWatchBot('reviewer', { ...refused.given, projectIds: [] })
  expect(refused.create.mock.calls[0]?.[0]).toMatchObject({ placeId: 'server:s1' })
  expect(refused.toaster.error.mock.calls).toEqual([['Not here']])
  expect(refused.wake).not.toHaveBeenCalled()
})
