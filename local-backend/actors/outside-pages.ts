import type { Change, MakeChange } from '../server/change.ts'
import { Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import { escape, htmlPage } from '../server/html-page.ts'
import type { Store } from '../server/store.ts'

type Shown = {
  readonly title: string
  readonly text: string
  readonly button: string
  /** What pressing the button does. It may answer parameters for the address to which the person returns. */
  readonly press: (change: Change) => Readonly<Record<string, string>> | void
}

type Opened = { readonly page: string; readonly input: unknown; readonly returnUrl: string }

const opened = (store: Store) => store.table<Opened>('outsidePages')
const pages = new Map<string, (input: never) => Shown>()

/**
 * A page of somebody else's to which a person is sent, such as a payment or a sign-in. Its button works once and leads
 * back.
 *
 *     const paying = definePage('payment', ({ serverId, credits }: Purchase) => ({
 *       title: 'Pay',
 *       text: `${credits} credits. Nothing is charged here.`,
 *       button: 'Pay',
 *       press: change => addCredits(change, serverId, credits),
 *     }))
 *
 *     buyCredits: ({ returnUrl, ...purchase }, context) => ({ url: paying.open(context, purchase, returnUrl) }),
 */
export function definePage<Input>(name: string, show: (input: Input) => Shown) {
  if (pages.has(name)) throw new Error(`There are two pages "${name}"`)
  pages.set(name, show)
  return {
    /** The address to send the person to. It lies beside the one to which they return, which is the backend's own. */
    open({ store, newId }: Change, input: Input, returnUrl: string): string {
      const id = newId()
      opened(store).put(id, { page: name, input, returnUrl })
      return new URL(`/outside/${id}`, returnUrl).href
    },
  }
}

export function outsidePageRoutes(store: Store, change: MakeChange): Routes {
  function find({ url }: Ask) {
    const id = url.pathname.slice('/outside/'.length)
    const known = opened(store).get(id)
    const shown = known && pages.get(known.page)?.(known.input as never)
    if (!shown) throw new Refusal(404, 'NOT_FOUND', 'This page has done its work. You can close it.')
    return { id, returnUrl: known.returnUrl, ...shown }
  }
  return {
    'GET /outside/*'(ask) {
      const { title, text, button } = find(ask)
      return htmlPage({
        title,
        body: `<p>${escape(text)}<form method="post"><button>${escape(button)}</button></form>`,
      })
    },
    'POST /outside/*'(ask) {
      const { id, returnUrl, press } = find(ask)
      const back = new URL(returnUrl)
      change(context => {
        opened(store).remove(id)
        for (const [name, value] of Object.entries(press(context) ?? {})) back.searchParams.set(name, value)
      })
      return { status: 303, headers: { location: back.href } }
    },
  }
}
