import { once } from 'node:events'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { utilityProcess } from 'electron'
import { afterAll, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { control } from '#standin'
import { isAlive } from '../helpers/testing/is-alive.ts'
import { superviseRunnerHelper } from './runner-helper.ts'

control.do.ready()
const folder = await mkdtemp(join(tmpdir(), 'runner-helper-'))
const env = { ...process.env, SHELL: '/bin/sh', HOME: folder }

const start = vi.fn(() =>
  utilityProcess.fork('shells/desktop/helpers/runner/start.ts', [], { env, execArgv: ['--import', 'tsx'] }),
)
const helper = superviseRunnerHelper(start)
afterAll(async () => {
  helper.stop()
  await rm(folder, { recursive: true })
})

const run = (command: string, id?: string) => helper.run([folder], { kind: 'run', folder, command }, id)

/** What a command has written to a file of its folder. */
const written = (file: string) =>
  eventually(async () => {
    const text = await readFile(join(folder, file), 'utf8')
    expect(text).toMatch(/\n$/)
    return text
  })

test('calls run side by side, and one of them can be cancelled', async () => {
  const slow = run('echo > begun; sleep 30', 'slow')
  expect(await run('echo quick')).toEqual({ stdout: 'quick\n', stderr: '', exitCode: 0 })
  await written('begun')
  helper.cancel('other')
  helper.cancel('slow')
  expect(await slow).toEqual({ stdout: '', stderr: 'Cancelled.', exitCode: 130 })
  expect(start).toHaveBeenCalledTimes(1)
})

test('a helper that stops takes its commands along, answers for them, and is started again', async () => {
  const waiting = Promise.all([run('echo $$ > polite; sleep 30'), run("trap '' TERM; echo $$ > stubborn; sleep 30")])
  const commands = [await written('polite'), await written('stubborn')]
  helper.stop()
  const error = 'The helper that runs commands stopped before it answered.'
  expect(await waiting).toEqual([{ error }, { error }])
  expect(await run('echo again')).toMatchObject({ stdout: 'again\n' })
  await eventually(() => expect(commands.map(pid => isAlive(pid))).toEqual([false, false]))
  expect(start).toHaveBeenCalledTimes(2)
})

test('commands end with a helper that the system killed', async () => {
  const running = start.mock.results.at(-1)?.value
  const begun = once(running, 'message')
  const waiting = run('echo $$ > orphan; sleep 30')
  const command = await written('orphan')
  await begun
  process.kill(running.pid, 'SIGKILL')
  expect(await waiting).toMatchObject({ error: expect.stringContaining('stopped') })
  await eventually(() => expect(isAlive(command)).toBe(false))
})
