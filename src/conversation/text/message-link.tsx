import { type MouseEvent, type ReactNode, useContext } from 'react'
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

type MessageLinkProps = { readonly href?: string; readonly title?: string; readonly children?: ReactNode }

/** A link in a message: to a thing that it refers to, to a place in the application, or out of it. */
export function MessageLink({ href = '', title, children }: MessageLinkProps) {
  const navigate = useContext(AppNavigateContext)
  const reference = parseReferenceTarget(href, textOf(children))
  if (reference) return <ReferenceChip reference={reference} />
  const route = appLinkToRoute(href)
  const follow = (event: MouseEvent) => {
    if (route === undefined || !navigate) return
    event.preventDefault()
    navigate(route)
  }
  return (
    <a
      href={href || undefined}
      title={title}
      target={route === undefined ? '_blank' : undefined}
      rel="noreferrer"
      onClick={follow}
      className={mwMarkdownClasses.a}
    >
      {children}
    </a>
  )
}

/** Elements count as nothing. */
const textOf = (children: ReactNode) =>
  [children]
    .flat()
    .filter(child => typeof child === 'string' || typeof child === 'number')
    .join('')
