import { mkdir, mkdtemp, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { runFolderCall } from './folder-access.ts'

const home = await mkdtemp(join(tmpdir(), 'folders-'))
afterAll(() => rm(home, { recursive: true }))
const at = (path: string) => join(home, path)

await mkdir(at('granted/sub'), { recursive: true })
await mkdir(at('other'))
await writeFile(at('granted/note.txt'), 'Grüße')
await writeFile(at('other/secret.txt'), 'no')
await symlink(at('other'), at('granted/way-out'))
await symlink(at('granted/note.txt'), at('granted/link'))
await symlink(at('other'), at('linked-grant'))

const grants = [at('granted'), at('linked-grant'), 'relative', at('missing')]
const call = (kind: 'list' | 'read', path: string, granted = grants) => runFolderCall({ kind, path }, granted)

test('what lies in a granted folder is shown', async () => {
  const listed = await call('list', at('granted'))
  expect('entries' in listed && listed.entries.toSorted((a, b) => a.name.localeCompare(b.name))).toEqual([
    { name: 'link', kind: 'link' },
    { name: 'note.txt', kind: 'file' },
    { name: 'sub', kind: 'folder' },
    { name: 'way-out', kind: 'link' },
  ])
  expect(await call('read', at('granted/link'))).toEqual({ ok: true, text: 'Grüße' })
  expect(await call('read', at('linked-grant/secret.txt'))).toEqual({ ok: true, text: 'no' })
})

test.each([
  ['read', 'relative/note.txt', 'outside-grants'],
  ['read', `${at('granted')}/../other/secret.txt`, 'outside-grants'],
  ['list', at('granted-too'), 'outside-grants'],
  ['read', at('granted/missing'), 'not-found'],
  ['list', at('granted/note.txt'), 'not-a-folder'],
  ['read', at('granted/sub'), 'not-a-file'],
] as const)('%s %j: %s', async (kind, path, problem) => expect(await call(kind, path)).toEqual({ ok: false, problem }))

test('a link doesn’t lead out of what is granted', async () => {
  const outside = { ok: false, problem: 'outside-grants' }
  expect(await call('read', at('granted/way-out/secret.txt'), [at('granted')])).toEqual(outside)
  expect(await call('read', at('other/secret.txt'), [at('linked-grant')])).toEqual(outside)
  expect(await call('list', at('granted'), [])).toEqual(outside)
})
