import type { Answer } from './endpoint.ts'

type Page = {
  readonly title: string
  /** HTML. */
  readonly body: string
  /** What other programs read when somebody shares the link. */
  readonly about?: string
  readonly status?: number
}

/** A small page for people who come with a browser. */
export function htmlPage({ title, body, about, status = 200 }: Page): Answer {
  const meta =
    about &&
    `<meta property="og:title" content="${escape(title)}"><meta property="og:description" content="${escape(about)}">`
  return {
    status,
    headers: { 'content-type': 'text/html; charset=utf-8' },
    body: `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escape(title)}</title>${meta ?? ''}<style>${STYLE}</style><main><h1>${escape(title)}</h1>${body}</main></html>`,
  }
}

export const escape = (text: string) => text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`)

const STYLE = `
:root { color-scheme: light dark; font: 16px/1.5 system-ui, sans-serif }
body { margin: 0; min-height: 100vh; display: grid; place-items: center }
main { box-sizing: border-box; width: 100%; max-width: 26rem; padding: 2rem }
h1 { font-size: 1.25rem; text-wrap: balance }
a, button { display: inline-block; padding: .5rem 1rem; border: 0; border-radius: .5rem; font: inherit; cursor: pointer;
  text-decoration: none; background: light-dark(#1a1a1a, #f2f2f2); color: light-dark(#fff, #111) }
a + a { background: none; color: inherit }
`
