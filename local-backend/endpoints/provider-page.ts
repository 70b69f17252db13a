import { z } from '#core/zod.ts'
import { accounts } from '../people/accounts.ts'
import { makeTicket } from '../people/sessions.ts'
import type { MakeChange } from '../server/change.ts'
import { Refusal, type Answer, type Ask, type Routes } from '../server/endpoint.ts'
import { escape, htmlPage } from '../server/html-page.ts'
import type { Store } from '../server/store.ts'

const Choice = z.object({ person: z.string(), app: z.string(), back: z.string() })

/**
 * Takes the place of the outside providers' sign-in pages: whoever sits at this machine picks a person. The
 * application gets a one-time token, by its link or at the address on which it listens.
 */
export function providerRoutes(store: Store, change: MakeChange): Routes {
  const page = ({ url }: Ask): Answer => {
    const hidden = ['app', 'back'].map(name => `<input type="hidden" name="${name}" value="${html(url, name)}">`)
    const people = [...accounts(store).values()].filter(({ kind, isGuest }) => kind === 'person' && !isGuest)
    const buttons = people.map(
      ({ id, name }) => `<p><button name="person" value="${escape(id)}">Continue as ${escape(name)}</button>`,
    )
    return htmlPage({ title: 'Sign in', body: `<form method="post">${hidden.join('')}${buttons.join('')}</form>` })
  }

  const choose = async (ask: Ask): Promise<Answer> => {
    const { person, app, back } = Choice.parse(Object.fromEntries(new URLSearchParams(String(await ask.body()))))
    if (!accounts(store).get(person)) throw new Refusal(404, 'NOT_FOUND', 'No such person')
    if (back && !URL.canParse(back)) throw new Refusal(400, 'INVALID_INPUT', 'That isn’t an address')
    const target = new URL(back || 'quorvex://signed-in')
    // A token must not leave this machine.
    if (back && target.hostname !== '127.0.0.1') throw new Refusal(400, 'INVALID_INPUT', 'That isn’t this machine')
    target.searchParams.set(
      'token',
      change(() => makeTicket(store, person)),
    )
    target.searchParams.set('app', app)
    return { status: 303, headers: { location: target.href } }
  }

  return Object.fromEntries(
    ['discord', 'google'].flatMap(provider => [
      [`GET /sign-in/${provider}`, page],
      [`POST /sign-in/${provider}`, choose],
    ]),
  )
}

const html = (url: URL, parameter: string) => escape(url.searchParams.get(parameter) ?? '')
