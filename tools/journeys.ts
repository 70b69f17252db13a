import { spawnSync } from 'node:child_process'
import { createRequire } from 'node:module'
import { buildApplication } from './build-application.ts'
import { bundle } from './bundle.ts'
import { stage } from './stage.ts'

// `npm run journeys -- tests/call.test.ts` runs some of them.
const control = () =>
  bundle({
    outDir: 'dist/electron',
    target: 'node20',
    input: { control: 'tools/electron-control.ts' },
    output: { format: 'cjs', entryFileNames: '[name].cjs' },
  })
await stage('Build', () => Promise.all([buildApplication(), control()]))

// One after the other: only one window can have the focus.
const args = ['run', '--project', 'journeys', '--no-file-parallelism', ...process.argv.slice(2)]
const { status } = spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', ...args], {
  stdio: 'inherit',
  env: {
    ...process.env,
    NODE_ENV: 'test',
    JOURNEYS_ELECTRON: createRequire(import.meta.url)('electron'),
    ELECTRON_DISABLE_SANDBOX: '1', // not every Linux lets it make one
  },
})
process.exitCode = status ?? 1
