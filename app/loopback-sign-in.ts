import { once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { pageTokenCss } from '#frontend/shared/marrowind-tokens.ts'

const PATH = '/signed-in'
const LONGEST_WAIT_MS = 300_000
/** The browser gets its page before the server goes. */
const CLOSE_AFTER_MS = 200

/** Waits on this machine for the browser to come back with a one-time token. The first return decides. */
export async function listenForSignIn(
  finish: (token: string, state: string) => Promise<boolean>,
  timeoutMs = LONGEST_WAIT_MS,
) {
  const server = createServer((request, answer) => void respond(request, answer))
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  const host = `127.0.0.1:${typeof address === 'object' ? address?.port : ''}`
  const origin = `http://${host}`

  let settle = (_outcome: boolean | 'replaced') => {}
  const done = new Promise<boolean | 'replaced'>(resolve => (settle = resolve))
  const timer = setTimeout(() => settle(false), timeoutMs)
  void done.then(() => {
    clearTimeout(timer)
    setTimeout(() => {
      server.close()
      server.closeAllConnections()
    }, CLOSE_AFTER_MS)
  })

  async function respond({ method, url = '', headers }: IncomingMessage, answer: ServerResponse) {
    const { pathname, searchParams } = new URL(URL.canParse(url, origin) ? url : '/', origin)
    // With another host name it would be a foreign page whose own name points here.
    if (method !== 'GET' || pathname !== PATH || headers.host !== host) return void answer.writeHead(404).end()
    try {
      const signedIn = await finish(searchParams.get('token') ?? '', searchParams.get('app') ?? '')
      answer.writeHead(signedIn ? 200 : 400, { ...HTML, 'cache-control': 'no-store' }).end(page(signedIn))
      settle(signedIn)
    } catch {
      answer.writeHead(500, HTML).end(page(false))
      settle(false)
    }
  }

  return { url: origin + PATH, done, cancel: () => settle('replaced') }
}

const HTML = { 'content-type': 'text/html; charset=utf-8' }

const BODY_STYLE = `body{
  font:var(--mw-semantic-font-size-16)/var(--mw-semantic-font-line-height-proportional) var(--mw-semantic-font-family-body);
  background:var(--mw-semantic-color-background-content);
  color:var(--mw-semantic-color-text-default);
  max-width:var(--mw-semantic-size-width-content-narrow);
  margin:var(--mw-semantic-spacing-size-8) auto;
  padding:0 var(--mw-semantic-spacing-size-4)
}`

function page(signedIn: boolean): string {
  const title = signedIn ? 'Signed in' : "Couldn't sign in"
  const text = signedIn
    ? 'You can close this tab and go back to harborloom.'
    : "This sign-in didn't finish. Go back to harborloom and try again."
  return `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>${pageTokenCss}${BODY_STYLE}</style>
<h1>${title}</h1>
<p>${text}</p>
</html>`
}
