import { type ComponentProps, type MouseEvent, type ReactNode, useContext } from 'react'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { appLinkToRoute } from '../markdown/app-link.ts'
import { AppNavigateContext } from './app-navigate-context.ts'
import { ReferenceChip } from './reference-chip.tsx'
import { parseReferenceTarget } from './reference-links.ts'

const SCHEMES = new Set(['http', 'https', 'irc', 'ircs', 'mailto', 'xmpp'])

/** The one guard of addresses in messages: what could act in the page becomes empty. */
export function messageUrlTransform(url: string): string {
  if (appLinkToRoute(url) !== undefined || parseReferenceTarget(url)) return url
  const [, scheme] = /^([^/?#:]*):/.exec(url) ?? []
  return scheme === undefined || SCHEMES.has(scheme.toLowerCase()) ? url : ''
}

type MessageLinkProps = Pick<ComponentProps<'a'>, 'id' | 'href' | 'title' | 'children'>

/** A link in a message: to a thing that it refers to, to a place in the application, or out of it. */
export function MessageLink({ id, href = '', title, children }: MessageLinkProps) {
  const navigate = useContext(AppNavigateContext)
  const reference = parseReferenceTarget(href, textOf(children))
  if (reference) return <ReferenceChip reference={reference} />
  const route = appLinkToRoute(href)
  const isNote = href.startsWith('#')
  const follow = (event: MouseEvent) => {
    if (isNote) {
      event.preventDefault()
      return showNote(event.currentTarget, href.slice(1))
    }
    if (route === undefined || !navigate) return
    event.preventDefault()
    navigate(route)
  }
  return (
    <a
      id={id}
      href={href || undefined}
      title={title}
      target={route === undefined && !isNote ? '_blank' : undefined}
      rel="noreferrer"
      onClick={follow}
      className={mwMarkdownClasses.a}
    >
      {children}
    </a>
  )
}

/** Goes from a footnote's number to the note, or back. Other messages have notes of the same names. */
function showNote(link: Element, id: string) {
  const note = link.closest('[data-message-box]')?.querySelector(`#${CSS.escape(id)}`)
  note?.scrollIntoView({ block: 'nearest' })
  const target = note?.matches('a') ? note : note?.querySelector('a')
  if (target instanceof HTMLElement) target.focus({ preventScroll: true })
}

/** Elements count as nothing. */
const textOf = (children: ReactNode) =>
  [children]
    .flat()
    .filter(child => typeof child === 'string' || typeof child === 'number')
    .join('')
