import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { buildOnce } from './build-once.ts'

const FILES = {
  'page.ts': `import './page.css'
    import mark from './mark.svg?inline'
    console.log(mark, new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' }))`,
  'page.css': "@import './colours.css';",
  'colours.css': ':root { color: red }',
  'mark.svg': '<svg xmlns="http://www.w3.org/2000/svg"/>',
  'worker.ts': "import { answer } from './answer.ts'\npostMessage(answer)",
  'answer.ts': 'export const answer = 42',
}

test('what a build has read, and nothing else, has it built anew', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'build-once-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  for (const [name, text] of Object.entries(FILES)) writeFileSync(join(folder, name), text)
  const build = () =>
    buildOnce(join(folder, 'built'), [], outDir => ({
      configFile: false,
      root: folder,
      logLevel: 'silent',
      build: { outDir, rolldownOptions: { input: join(folder, 'page.ts') } },
    }))

  expect([await build(), await build()]).toEqual([true, false])
  for (const name of ['colours.css', 'mark.svg', 'answer.ts']) {
    utimesSync(join(folder, name), 0, 1e9) // as an older file that took its place
    expect([name, await build(), await build()]).toEqual([name, true, false])
  }
})
