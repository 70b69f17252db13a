import { type Backend, startBackend } from './backend.ts'
import { fillSample } from './sample/fill.ts'
import { people, SAMPLE_PASSWORD } from './sample/people.ts'

/** Where a developer's build looks for its backend. Browsers have the next port. */
const port = Number(process.env.PORT ?? 9420)

/** The backend that a person at this machine uses: it has the sample team, keeps its data, and tells its addresses. */
export async function startForPeople(): Promise<Backend> {
  const backend = await startBackend({
    file: `.local/backend-${port}.jsonl`,
    port,
    webPort: port && port + 1,
    onMail: ({ to, text }) => console.log(`Mail to ${to}: ${text}`),
  }).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE') throw error
    console.error(`Port ${port} or the next is taken. Does a local backend run already? Choose another one with PORT.`)
    process.exit(1)
  })
  fillSample(backend)
  console.log(`The local backend answers at ${backend.url}
In a browser: ${backend.webUrl}
The browser warns of its certificate, which this machine made for itself: go on to the page.
Sign in as ${Object.keys(people).join(', ')} (<name>@tidepool.example) with the password "${SAMPLE_PASSWORD}".`)
  return backend
}
