import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test('a tool that waits for what never comes ends with an error', () => {
  const folder = mkdtempSync(join('node_modules', '.tool-')) // another drive has no relative path
  onTestFinished(() => rmSync(folder, { recursive: true }))
  writeFileSync(join(folder, 'package.json'), '{"type":"module"}')
  writeFileSync(join(folder, 'stuck.ts'), 'await new Promise(() => {})')
  const { status, stderr } = spawnSync(process.execPath, ['tools/run.mjs', relative('tools', join(folder, 'stuck'))])
  expect([status, String(stderr)]).toEqual([1, expect.stringContaining('stopped halfway')])
})
