import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { utilityProcess } from 'electron'
import { afterAll, expect, test, vi } from 'vitest'
import { control } from '#standin'
import { superviseFolderHelper } from './folder-helper.ts'

control.do.ready()
const folder = await mkdtemp(join(tmpdir(), 'folder-helper-'))
await writeFile(join(folder, 'a.txt'), 'a')

const start = vi.fn(() =>
  utilityProcess.fork('shells/desktop/helpers/folder/start.ts', [], { execArgv: ['--import', 'tsx'] }),
)
let grants = [folder]
const helper = superviseFolderHelper({ start, grants: () => grants })
afterAll(async () => {
  helper.stop()
  await rm(folder, { recursive: true })
})

test('one process answers all calls, each with the folders that are granted at its time', async () => {
  expect(start).not.toHaveBeenCalled()
  const answers = Promise.all([helper.list(folder), helper.read(join(folder, 'a.txt'))])
  grants = []
  expect(await answers).toEqual([
    { ok: true, entries: [{ name: 'a.txt', kind: 'file' }] },
    { ok: true, text: 'a' },
  ])
  expect(await helper.list(folder)).toEqual({ ok: false, problem: 'outside-grants' })
  expect(start).toHaveBeenCalledTimes(1)
})

test('whoever waits when the process dies gets an answer, and the next call starts another', async () => {
  helper.stop()
  const waiting = helper.list(folder)
  start.mock.results[1]?.value.kill()
  expect(await waiting).toEqual({ ok: false, problem: 'helper-stopped' })
  expect(await helper.list(folder)).toEqual({ ok: false, problem: 'outside-grants' })
  expect(start).toHaveBeenCalledTimes(3)
})
