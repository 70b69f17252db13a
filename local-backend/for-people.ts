import { type Backend, startBackend } from './backend.ts'
import { fillSample } from './sample/fill.ts'
import { people, SAMPLE_PASSWORD } from './sample/people.ts'

/** Where a developer's build looks for its backend. Browsers have the next port. */
const port = Number(process.env.PORT ?? 9420)
const PATIENCE_MS = 5000
const WATCH_MS = 1000

/** The backend that a person at this machine uses: it has the sample team, keeps its data, and tells its addresses. */
export async function startForPeople(): Promise<Backend> {
  return (await start()) ?? refuse()
}

/** The same for a window, for which the backend of an earlier start will do. */
export async function startForWindow(): Promise<Pick<Backend, 'url' | 'stop'>> {
  return (await start()) ?? (await findRunning()) ?? refuse()
}

/** Undefined if the port is taken. */
async function start(): Promise<Backend | undefined> {
  const backend = await startBackend({
    file: `.local/backend-${port}.jsonl`,
    port,
    webPort: port && port + 1,
    onMail: ({ to, text }) => console.log(`Mail to ${to}: ${text}`),
  }).catch((error: NodeJS.ErrnoException) => {
    if (error.syscall !== 'listen') throw error // Windows also refuses ports that it keeps for itself
  })
  if (!backend) return undefined
  fillSample(backend)
  // Everybody else goes on after a fault that nothing caught: a change is kept whole or not at all.
  const tell = (error: unknown) => console.error('The local backend goes on after a fault:', error)
  process.on('uncaughtException', tell)
  // Nobody may read them any more. Unheard, that would be told there again without end.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
  console.log(`The local backend answers at ${backend.url}
In a browser: ${backend.webUrl}
The browser warns of its certificate, which this machine made for itself: go on to the page.
Sign in as ${Object.keys(people).join(', ')} (<name>@tidepool.example) with the password "${SAMPLE_PASSWORD}".`)
  return {
    ...backend,
    stop() {
      process.off('uncaughtException', tell) // what can't end properly still ends
      return backend.stop()
    },
  }
}

async function findRunning() {
  const url = `http://127.0.0.1:${port}`
  const isOurs = await fetch(`${url}/api/telemetry-config`, { signal: AbortSignal.timeout(PATIENCE_MS) })
    .then(answer => answer.json())
    .then(
      config => config?.environment === 'development',
      () => false, // somebody else's port
    )
  if (!isOurs) return undefined
  console.log(`A local backend answers at ${url} already: the window uses that one.`)
  // It may end with the window that started it. Then this one begins its own, unless somebody starts that one again.
  let own: Promise<Backend | undefined> | undefined
  let missedMs = 0
  const look = async () => {
    if (own) return
    missedMs = await fetch(url).then(
      () => 0,
      () => missedMs + WATCH_MS,
    )
    if (missedMs < PATIENCE_MS) return
    own ??= start()
    if (!(await own)) own = undefined // another window was first
  }
  const watch = setInterval(() => void look(), WATCH_MS)
  return {
    url,
    async stop() {
      clearInterval(watch)
      await (await own)?.stop()
    },
  }
}

function refuse(): never {
  console.error(`Port ${port} or the next is taken. Does a local backend run already? Choose another one with PORT.`)
  process.exit(1)
}
