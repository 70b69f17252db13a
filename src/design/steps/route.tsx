import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type ReactNode, useContext } from 'react'
import { CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { InBodyContext } from '../message/message-context.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { typography } from '../type/typography.ts'
import { LineChevron, LinePanel } from './opening-line.tsx'
import { elbows, routes, rules, straightLines } from './route-styles.ts'
import { routeMarker } from './steps.stylex.ts'
import { hasContent } from './work-line.tsx'

const InGroupContext = createContext(false)

/** Routes below each other, joined by a line. */
export const MwMessageRouteGroup = ({ className, ...rest }: ComponentProps<'div'>) => (
  <InGroupContext value>
    <div {...rest} className={joinClassNames(group, className)} />
  </InGroupContext>
)

type RouteProps = Omit<ComponentProps<typeof CollapsibleRoot>, 'title' | 'children' | 'className'> & {
  /** "to": the conversation goes on there. "from": it comes from there. */
  readonly direction?: 'to' | 'from'
  readonly title: ReactNode
  readonly status?: ReactNode
  readonly className?: string
  readonly children?: ReactNode
}

/** Leads from a message to a thread, or from one to a message. */
export function MwMessageRoute(props: RouteProps) {
  const { direction = 'to', title, status, className, children, ...rest } = props
  const isInBody = useContext(InBodyContext)
  const isInGroup = useContext(InGroupContext)
  const { className: own } = stylex.props(typography.metadata, routes.route, isInBody && [routes.inBody, routeMarker])
  const look = joinClassNames(own, className)
  const mark = (
    <span aria-hidden="true" {...stylex.props(routes.mark, elbows[direction], isInGroup && straightLines[direction])} />
  )
  const line = (
    <>
      <span {...stylex.props(routes.title)}>{title}</span>
      {status}
    </>
  )
  const isOpening = hasContent(children) && !(Array.isArray(children) && children.length === 0)
  const route = isOpening ? (
    <CollapsibleRoot {...rest} className={look}>
      {mark}
      <CollapsibleTrigger className={trigger}>
        {line}
        <LineChevron />
      </CollapsibleTrigger>
      {(direction === 'from' || isInGroup) && (
        <span aria-hidden="true" {...stylex.props(routes.rule, rules[direction])} />
      )}
      <LinePanel {...stylex.props(routes.panel)}>
        <div className={content}>{children}</div>
      </LinePanel>
    </CollapsibleRoot>
  ) : (
    <div className={look}>
      {mark}
      <p {...stylex.props(routes.line)}>{line}</p>
    </div>
  )
  return isInBody ? route : <div className={frame}>{route}</div>
}

const { className: group } = stylex.props(routes.group)
const { className: frame } = stylex.props(routes.frame, routeMarker)
const { className: trigger } = stylex.props(typography.metadata, focusStyles.ring, routes.line, routes.trigger)
const { className: content } = stylex.props(typography.metadata, routes.content)
