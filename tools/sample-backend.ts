import { rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startBackend } from '../local-backend/backend.ts'
import { fillSample } from '../local-backend/sample/fill.ts'
import { SAMPLE_PASSWORD } from '../local-backend/sample/people.ts'

/** The settings with which the application starts signed in as one of the sample people. */
export async function asSamplePerson(name: string, backend: string): Promise<NodeJS.ProcessEnv> {
  const answer = await fetch(`${backend}/api/auth/sign-in/email`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: `${name}@tidepool.example`, password: SAMPLE_PASSWORD }),
  })
  if (!answer.ok) throw new Error(`Nobody is called ${name} in the sample data.`)
  return { QUORVEX_BACKEND_URL: backend, QUORVEX_E2E_TOKEN: answer.headers.get('set-auth-token') ?? '' }
}

/** A backend with the sample data, for as long as this process lives. Gives its address. */
export async function startSampleBackend(): Promise<string> {
  const folder = join(tmpdir(), `sample-${process.pid}`)
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }))
  const backend = await startBackend({ file: join(folder, 'data.jsonl') })
  fillSample(backend)
  return backend.url
}
