import { z } from '#core/zod.ts'

const User = z.object({ id: z.string().min(1), username: z.string().nullish(), email: z.string().nullish() })
const Session = z.object({ user: User.nullable() }).nullable()

/**
 * Whom the backend's `get-session` names; null means that nobody is signed in. Any other answer tells nothing of that
 * and throws: a backend that restarts, or a gateway on the way, must sign nobody out.
 */
export async function signedInUser(answer: Response): Promise<z.output<typeof User> | null> {
  if ((await fromBackend(answer)).status === 401) return null
  if (!answer.ok) throw new Error(`The backend answered ${answer.status}`)
  return Session.parse(await answer.json())?.user ?? null
}

/**
 * The backend refuses with JSON or with nothing. Web pages come from proxies and gateways, which know nothing of our
 * accounts and places: they count as no answer.
 */
export async function fromBackend(answer: Response): Promise<Response> {
  const isPage = async () => (await answer.clone().text()).trimStart().startsWith('<')
  if (isRefused(answer) && (await isPage())) throw new TypeError('Failed to fetch: a web page came instead')
  return answer
}

type Send = (url: string, request: RequestInit) => Promise<Response>

/**
 * Streams end for good when they are refused, but a service that is being deployed refuses good sessions, too: whoever is
 * still signed in after a 401 would hear nothing more. All streams end with the session.
 */
export const whileSignedIn =
  (send: Send): Send =>
  async (url, request) => {
    const answer = await send(url, request)
    if (answer.status === 401) throw new TypeError('Failed to fetch: the session is in doubt')
    return answer
  }

/** What is refused isn't asked again. After a 429 it is. */
const isRefused = ({ status }: Response) => status >= 400 && status < 500 && status !== 429
