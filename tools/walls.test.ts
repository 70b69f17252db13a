import { readFileSync } from 'node:fs'
import { dirname, join } from 'node:path/posix'
import { expect, test } from 'vitest'

/** The pages' rooms from the ground up: each imports itself and those before it. Screens share a line and never meet. */
const PAGE_ROOMS = [
  ['lib'],
  ['kit'],
  ['store'],
  ['design'],
  ['outbox'],
  ['records'],
  ['backend'],
  ['navigation'],
  ['host'],
  ['forms'],
  ['models'],
  ['people'],
  ['places'],
  ['connectors'],
  ['agent'],
  ['conversation'],
  ['channels', 'projects', 'bots', 'infrastructure', 'voice', 'settings', 'changes', 'ops'],
  ['shell'],
  ['gallery', 'main'],
].map(line => line.map(room => `src/${room}`))

const CORE = 'realtime/typescript/packages/core'
const LIVE = 'realtime/typescript/packages/live'
const SHARED = [CORE, LIVE, 'modules', 'frontend', 'src/lib']
const MAIN_PROCESS = [...SHARED, 'app', 'shells']
/** What clears secrets out of reports, in both processes. */
const REDACTION = 'shells/backend'
/** What tests may use besides: a backend to talk to, builds to run. */
const FOR_TESTS = ['local-backend', 'tools', CORE, LIVE, 'src/backend']
const ANYTHING = ['']

/** What each room may import besides itself. Of two rooms that hold a file, the longer one counts. */
const WALLS: Readonly<Record<string, readonly string[]>> = {
  [CORE]: [],
  [LIVE]: [CORE, 'src/lib'],
  modules: [CORE, 'src/lib'],
  frontend: [CORE, LIVE, 'src/lib', 'marrowind'],
  'app/runtime': SHARED,
  app: MAIN_PROCESS,
  shells: MAIN_PROCESS,
  [REDACTION]: SHARED,
  // Its types are those of the main process's procedures.
  'shells/desktop/bridge': MAIN_PROCESS,
  'local-backend': SHARED,
  'desktop-standin': ['tools', 'local-backend'],
  marrowind: [],
  tools: ANYTHING,
  tests: ANYTHING,
  'vite.config.ts': ['tools'],
  ...pageWalls(),
}

/** Kit and design know no live data, though they stand between its rooms. */
function pageWalls(): Record<string, readonly string[]> {
  const walls: Record<string, readonly string[]> = {}
  const below: string[] = [CORE, LIVE, 'modules', 'frontend', 'shells/desktop/bridge', REDACTION]
  for (const line of PAGE_ROOMS) {
    for (const room of line) walls[room] = [...below]
    below.push(...line)
  }
  return { ...walls, 'src/lib': [CORE], 'src/kit': ['src/lib'], 'src/design': ['src/kit', 'src/lib', LIVE] }
}

const aliases = Object.entries<unknown>(JSON.parse(readFileSync('package.json', 'utf8')).imports).flatMap(
  ([name, folder]) => (typeof folder === 'string' ? [[name.slice(0, -1), folder.slice(2, -1)] as const] : []),
)

const files = Object.keys(import.meta.glob(['/**/*.{ts,tsx}', '!/dist/**'])).map(path => path.slice(1))

test('imports run downwards only', () => {
  expect(files.flatMap(file => wrongImports(file))).toEqual([])
})

/** The pages' ways to the network: each ends with the session in which it was begun. */
const REQUESTS = [
  'src/backend/json-socket.ts',
  'src/backend/uploads/upload-file.ts',
  'src/lib/session-scope.ts',
  'src/projects/documents/live-doc-connection.ts',
]

test('no page asks anything past the session', () => {
  const isPage = (file: string) => /^(?:src|frontend|realtime)\//.test(file) && !isForTests(file)
  const asks = (file: string) =>
    /(?<![.\w] ?)fetch\(|[=?] fetch\b|\b(?:XMLHttpRequest|WebSocket|EventSource)\(|sendBeacon/.test(
      readFileSync(file, 'utf8'),
    )
  expect(files.filter(file => isPage(file) && asks(file))).toEqual(REQUESTS)
})

test.each([
  ['src/kit/a.ts', 'src/design/b.ts', false],
  ['src/channels/a.ts', 'src/projects/b.ts', false],
  ['src/channels/a.ts', 'src/conversation/b.ts', true],
  ['app/runtime/a.ts', 'app/b.ts', false],
  ['app/a.ts', 'app/runtime/b.ts', true],
  ['app/a.ts', 'src/lib/b.ts', true],
  ['app/a.ts', 'src/host/b.ts', false],
  ['src/nowhere/a.ts', 'src/lib/b.ts', false],
])('%s imports %s: %s', (from, to, allowed) => expect(mayImport(from, to)).toBe(allowed))

function wrongImports(file: string): string[] {
  const text = readFileSync(file, 'utf8')
  const specifiers = text.matchAll(/(?:\bfrom|\bimport|\bimport\()\s*'([.#][^'?]*)/g)
  return Array.from(specifiers, ([, specifier = '']) => specifier)
    .filter(specifier => {
      const target = targetOf(file, specifier)
      return target !== undefined && !mayImport(file, target)
    })
    .map(specifier => `${file} imports ${specifier}`)
}

function targetOf(file: string, specifier: string): string | undefined {
  if (specifier.includes('node_modules')) return undefined
  if (specifier.startsWith('.')) return join(dirname(file), specifier)
  const alias = aliases.find(([name]) => specifier.startsWith(name))
  return alias && alias[1] + specifier.slice(alias[0].length)
}

function mayImport(from: string, to: string): boolean {
  const room = roomOf(from)
  const target = roomOf(to) ?? to
  if (room === undefined) return false
  if (target === room) return true
  const allowed = [...(WALLS[room] ?? []), ...(isForTests(from) ? FOR_TESTS : [])]
  return allowed.some(folder => folder === '' || target === folder || target.startsWith(`${folder}/`))
}

const isForTests = (file: string) => /\.(test|bench)\.tsx?$|\/testing\//.test(file)

function roomOf(file: string): string | undefined {
  const holding = Object.keys(WALLS).filter(room => file === room || file.startsWith(`${room}/`))
  return holding.sort((a, b) => b.length - a.length)[0]
}
