import { realpathSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { isAlive } from '../testing/is-alive.ts'
import { sanitizeRunnerEnv, shellOf } from './command-environment.ts'
import { keepOutput } from './kept-output.ts'
import { runCommand } from './run-command.ts'

// What a person's own shell does when they log in is none of these tests' business.
beforeEach(() => {
  vi.stubEnv('SHELL', '/bin/sh')
  vi.stubEnv('HOME', tmpdir())
})
afterEach(() => vi.unstubAllEnvs())

const folder = realpathSync(tmpdir())
const run = (command: string, timeoutMs = 10_000, signal = new AbortController().signal) =>
  runCommand({ command, folder, timeoutMs, signal })

/** Runs what a text of JavaScript says, in quotes that the shell leaves alone. */
const node = (script: string) => `'${process.execPath}' -e '${script}'`

test('a command answers what it printed and how it ended', async () => {
  expect(await run('pwd; echo ä >&2; exit 3')).toEqual({ stdout: `${folder}\n`, stderr: 'ä\n', exitCode: 3 })
  expect(await run('kill -9 $$')).toMatchObject({ exitCode: 128 })
  expect(await run('no-such-program-here')).toMatchObject({
    exitCode: 127,
    stderr: expect.stringContaining('not found'),
  })
})

test('a character that comes in two pieces stays whole', async () => {
  const pieces = 'process.stdout.write(Buffer.of(195)); setTimeout(() => process.stdout.write(Buffer.of(164)), 50)'
  expect(await run(node(pieces))).toMatchObject({ stdout: 'ä' })
})

test('a shell that can’t start is told apart', async () => {
  expect(await run('x'.repeat(5_000_000))).toMatchObject({ exitCode: 127, error: expect.stringContaining('E2BIG') })
  vi.stubEnv('SHELL', '/no/such/shell')
  const error = "The command couldn't start: spawn /no/such/shell ENOENT"
  expect(await run('true')).toEqual({ stdout: '', stderr: '', exitCode: 127, error })
})

test('a secret of the environment is neither handed on nor shown, even when it comes in pieces', async () => {
  vi.stubEnv('MY_KEY_FILE', 'hunter2')
  const pieces = 'process.stdout.write("hun"); setTimeout(() => process.stdout.write("ter2"), 50)'
  expect(await run(`echo "<$MY_KEY_FILE>" >&2; ${node(pieces)}`)).toEqual({
    stdout: '[REDACTED]',
    stderr: '<>\n',
    exitCode: 0,
  })
})

test('a command that runs too long ends with everything it started', async () => {
  const { stdout, ...rest } = await run('sleep 30 & echo $!; sleep 30', 900)
  expect(rest).toEqual({ stderr: '\nStopped: it ran longer than 1 seconds.', exitCode: 124 })
  expect(stdout).toMatch(/^\d+\n$/)
  await eventually(() => expect(isAlive(stdout)).toBe(false))
})

test('a cancelled command ends, even when somebody else holds its output open', async () => {
  const controller = new AbortController()
  const escape = 'require("child_process").spawn("sleep", ["4"], { detached: true, stdio: "inherit" }).unref()'
  const outcome = run(`echo begun >&2; ${node(escape)}; sleep 30`, 10_000, controller.signal)
  setTimeout(() => controller.abort(), 500)
  expect(await outcome).toEqual({ stdout: '', stderr: 'begun\n\nCancelled.', exitCode: 130 })
  expect(await run('echo no', 10_000, controller.signal)).toEqual({ stdout: '', stderr: 'Cancelled.', exitCode: 130 })
})

test('a command that can’t be ended is answered all the same', async () => {
  const kill = vi.spyOn(process, 'kill').mockReturnValue(true)
  const start = performance.now()
  expect(await run('sleep 9', 100)).toMatchObject({ exitCode: 124 })
  expect(performance.now() - start).toBeLessThan(8_000)
  const group = kill.mock.calls[0]?.[0] ?? 0
  kill.mockRestore()
  process.kill(group)
})

test('of a long output the end is kept, without a secret that was cut', async () => {
  const note = '…(earlier output left out)\n'
  const { stdout } = await run(node('process.stdout.write("a".repeat(1e5) + "b".repeat(2e5))'))
  expect(stdout).toBe(note + 'b'.repeat(200_000))

  const secret = 'correct-horse-battery-staple'
  for (let at = 0; at <= secret.length; at += 4) {
    const output = keepOutput()
    output.add(`${secret}\n`.repeat(20_000))
    output.add('x'.repeat(200_000 - at))
    expect(output.scrubbed([secret])).not.toMatch(/staple|horse|battery/)
  }
})

test('names of variables decide what a command may know', () => {
  const open = { PATH: '/bin', HOME: '/h', MONGO: 'm' }
  const secret = { npm_token: 'a', SSH_KEYS: 'b', AWS_REGION: 'c', GITHUB_ACTIONS: 'd', DB_PASSWD: 'e' }
  expect(sanitizeRunnerEnv({ ...open, ...secret })).toEqual({
    env: { ...open, GIT_TERMINAL_PROMPT: '0' },
    secretValues: Object.values(secret),
  })
  expect(sanitizeRunnerEnv({ GIT_TERMINAL_PROMPT: '1' }).env).toEqual({ GIT_TERMINAL_PROMPT: '1' })
})

test('Windows’ shell gets the command line as it was written', () => {
  const line = 'echo "a b" & type "c d"'
  expect(shellOf(line, 'win32', {})).toEqual({ program: 'cmd.exe', args: ['/d', '/s', '/c', `"${line}"`] })
})
