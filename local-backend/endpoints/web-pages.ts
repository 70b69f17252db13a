import { accounts, shownName } from '../people/accounts.ts'
import { botTemplates } from '../places/bots.ts'
import { invites, isLive } from '../places/invites.ts'
import { members } from '../places/members.ts'
import { isOpen, servers } from '../places/places.ts'
import { json, type Answer, type Ask, type Routes } from '../server/endpoint.ts'
import { escape, htmlPage } from '../server/html-page.ts'
import type { Store } from '../server/store.ts'

/** The pages behind the links that people share, and those to which they come back from somebody else's. */
export const webPageRoutes = (store: Store): Routes => ({
  'GET /i/*'(ask) {
    const code = lastPart(ask)
    const invite = invites(store).get(code)
    const server = invite && servers(store).get(invite.serverId)
    if (!server || !isOpen(server) || !isLive(invite, new Date().toISOString()))
      return gone(ask, 'This invite has ended')
    const account = accounts(store).get(invite.createdBy)
    const inviter = account ? shownName(account) : 'Someone'
    const { name, icon } = server
    const count = [...members(store, server.id).values()].filter(({ kind }) => kind === 'person').length
    const about = `${count} ${count === 1 ? 'member' : 'members'}`
    if (wantsJson(ask)) return json({ id: server.id, name, inviter, members: count, ...(icon && { icon }) })
    return htmlPage({
      title: `${inviter} invited you to join ${name} on harborloom`,
      about,
      body: `<p>${about}${openIn(`invite/${code}`)}`,
    })
  },

  'GET /b/*'(ask) {
    const template = botTemplates(store).get(lastPart(ask))
    if (!template) return gone(ask, 'This bot link doesn’t work')
    const { code, name, job } = template
    return htmlPage({
      title: `${name}, a bot on harborloom`,
      about: job,
      body: `<p>${escape(job)}${openIn(`bot/${code}`)}`,
    })
  },

  'GET /s/*'(ask) {
    const server = servers(store).get(lastPart(ask))
    if (!server || !isOpen(server) || server.visibility !== 'public') return gone(ask, 'There’s no public server here')
    const { id, name, description: about = '' } = server
    return htmlPage({ title: `${name} on harborloom`, about, body: `<p>${escape(about)}${openIn(`join/${id}`)}` })
  },

  'GET /connectors/callback': () => back('You’re signed in'),
  'GET /api/connector-oauth': () => back('You’re signed in'),
  'GET /plan/return': () => back('Thank you'),
})

const lastPart = ({ url }: Ask) => decodeURIComponent(url.pathname.split('/').at(-1) ?? '')
const wantsJson = ({ headers }: Ask) => headers.accept?.includes('application/json') ?? false

const gone = (ask: Ask, title: string): Answer =>
  wantsJson(ask) ? json(null, { status: 404 }) : htmlPage({ title, status: 404, body: '<p>Ask for a new link.' })

const back = (title: string) => htmlPage({ title, body: '<p>You can close this page and go back to harborloom.' })

const openIn = (path: string) =>
  `<p><a href="quorvex://${escape(encodeURI(path))}">Open harborloom</a> <a href="/web/${escape(encodeURI(path))}">Open in the browser</a> <a href="/download">Download harborloom</a>`
