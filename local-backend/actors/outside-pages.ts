import type { Change, MakeChange } from '../server/change.ts'
import { Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import { escape, htmlPage } from '../server/html-page.ts'
import type { Store } from '../server/store.ts'

type Shown = {
  readonly title: string
  readonly text: string
  readonly button: string
  /** What pressing the button does. It may answer parameters for the address to which the person returns. */
  readonly press: (change: Change, card: Card) => Readonly<Record<string, string>> | void
  /** A card is charged, and the person may choose one that makes trouble, or leave without paying. */
  readonly pays?: boolean
}

/** An `expiring` card works once, and not when it is charged again. */
export type Card = 'good' | 'expiring'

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
      // The page links to it, and a `javascript:` one would run there.
      if (!/^https?:/i.test(returnUrl)) throw new Refusal(400, 'INVALID_INPUT', 'Nobody can return to that address')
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
      return shownPage(find(ask))
    },
    'POST /outside/*'(ask) {
      const page = find(ask)
      const { id, returnUrl, press } = page
      const card = ask.url.searchParams.get('card')
      if (card === 'declined') return shownPage(page, 'Your card was declined. Nothing was paid. Try another one.')
      const back = new URL(returnUrl)
      change(context => {
        opened(store).remove(id)
        const answer = press(context, card === 'expiring' ? card : 'good') ?? {}
        for (const [name, value] of Object.entries(answer)) back.searchParams.set(name, value)
      })
      return { status: 303, headers: { location: back.href } }
    },
  }
}

function shownPage({ title, text, button, pays, returnUrl }: Shown & Pick<Opened, 'returnUrl'>, notice = '') {
  const press = (label: string, card: string) => `<button formaction="?card=${card}">${escape(label)}</button>`
  const others = [
    press(`${button} with a card that is declined`, 'declined'),
    press(`${button} with a card that works only once`, 'expiring'),
    `<a href="${escape(returnUrl)}">Go back without paying</a>`,
  ]
  return htmlPage({
    title,
    body: `<p role="alert">${escape(notice)}<p>${escape(text)}<form method="post">${press(button, 'good')}${pays ? `<p>${others.join('<p>')}` : ''}</form>`,
  })
}
