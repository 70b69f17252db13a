// Runs a tool of this folder after installing what is missing. Plain JavaScript: at first nothing else can run. And old:
// Node 12, which some systems still bring, has to get as far as saying that it won't do.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const LOCK = 'package-lock.json'
const INSTALLED = 'node_modules/.installed-lock'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const tool = process.argv[2] || 'start'
requireNode(20, 19)
installPackages()

process.argv.splice(2, 1) // the tool reads its own arguments
const tellStuck = () => fail(`“${tool}” stopped halfway: nothing is left that it could wait for.`)
process.once('beforeExit', tellStuck)
import('tsx/esm/api')
  .then(({ register }) => {
    register()
    return import(`./${tool}.ts`)
  })
  .then(() => process.off('beforeExit', tellStuck))
  .catch(async error => {
    const { readable } = await import('./failure.ts')
    fail(readable(error))
  })

function requireNode(major, minor) {
  const [ownMajor = 0, ownMinor = 0] = process.versions.node.split('.').map(Number)
  if (ownMajor > major || (ownMajor === major && ownMinor >= minor)) return
  fail(`harborloom needs Node.js ${major}.${minor} or newer; this is ${process.versions.node}.`)
}

function installPackages() {
  const wanted = createHash('sha256').update(readFileSync(LOCK)).digest('hex')
  if (existsSync(INSTALLED) && readFileSync(INSTALLED, 'utf8') === wanted) return
  const begin = Date.now()
  console.log('Installing packages (once, a minute or less) …')
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm'
  const { status } = spawnSync(npm, ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
    // Electron's binary is fetched later, by the one command that opens a window.
    env: { ...process.env, ELECTRON_SKIP_BINARY_DOWNLOAD: '1' },
  })
  if (status !== 0) fail('The packages couldn’t be installed: see npm’s lines above.')
  writeFileSync(INSTALLED, wanted)
  console.log(`Packages installed in ${((Date.now() - begin) / 1000).toFixed(1)} s`)
}

function fail(reason) {
  console.error(reason)
  process.exit(1)
}
