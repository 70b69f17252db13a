import { type MouseEvent, type ReactNode, useContext } from 'react'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { appLinkToRoute } from '#src/conversation/markdown/app-link.ts'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'

type AppOrWebLinkProps = { readonly href: string; readonly children?: ReactNode }

/** Leads to a place in the application or to a safe page of the web. Any other address is text. */
export function AppOrWebLink({ href, children }: AppOrWebLinkProps) {
  const navigate = useContext(AppNavigateContext)
  const route = appLinkToRoute(href)
  if (route === undefined && !/^https:\/\//i.test(href)) return children
  const follow = (event: MouseEvent) => {
    if (route === undefined || !navigate) return
    event.preventDefault()
    navigate(route)
  }
  return (
    <a
      href={href}
      target={route === undefined ? '_blank' : undefined}
      rel="noreferrer"
      onClick={follow}
      className={mwMarkdownClasses.a}
    >
      {children}
      <MwIcon name="arrowUpRight" size="small" />
    </a>
  )
}
