import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { NODE } from './current-view.ts'
import { ViewsRoot } from './infrastructure-views.ts'
import { useViewsWorkspace } from './use-views-workspace.ts'
import { DATA, viewNavigationGroups } from './view-navigation-groups.ts'
import { ViewsBody } from './views-body.tsx'
import { ViewsHeader } from './views-header.tsx'
import { ViewsNavigation } from './views-navigation.tsx'
import type { ViewsWorkspaceProps } from './views-workspace-props.ts'

/** A project's saved views beside the graph of its resources. */
export function InfrastructureViewsWorkspace(props: ViewsWorkspaceProps) {
  const { gateway, selected, activeId, dataView, resourceContext } = props
  const workspace = useViewsWorkspace(props)
  const { current, choices } = workspace
  const error = workspace.error || gateway.error

  const content = useRef<HTMLElement>(null)
  useEffect(() => {
    content.current?.scrollTo({ top: 0 })
    // What had the focus is gone.
    if (activeId !== undefined && document.activeElement === document.body) {
      content.current?.focus({ preventScroll: true })
    }
  }, [activeId])

  const resources = dataView?.choices ?? []
  const isOfResource = current?.workspace && resources.some(({ id }) => id === current.nodeId)
  const openId = activeId === NODE ? (current?.id ?? `${DATA}${selected}`) : activeId
  return (
    <ViewsRoot
      data-infrastructure-views=""
      aria-label="Infrastructure views"
      composeContext={workspace.composeContext}
      onCompose={workspace.compose}
      {...stylex.props(styles.root)}
    >
      <div {...stylex.props(styles.row)}>
        <ViewsNavigation
          groups={viewNavigationGroups(choices, resources)}
          current={isOfResource ? `${DATA}${current.nodeId}` : openId}
          onOpen={workspace.open}
          onOpenResource={nodeId => {
            workspace.leave()
            dataView?.onOpen(nodeId)
          }}
        />
        <section
          ref={content}
          tabIndex={-1}
          aria-label="Infrastructure view content"
          {...stylex.props(styles.content, activeId === undefined ? styles.graph : styles.view)}
        >
          <ViewsHeader {...props} workspace={workspace} />
          {activeId !== undefined && resourceContext}
          <FailureCallout>{error}</FailureCallout>
          <ViewsBody {...props} workspace={workspace} />
        </section>
      </div>
    </ViewsRoot>
  )
}

const WIDE = '@container infra-views (min-width: 64rem)'

const styles = stylex.create({
  root: { containerName: 'infra-views', containerType: 'inline-size', height: '100%', minHeight: 0, minWidth: 0 },
  row: { display: 'flex', flexDirection: { default: 'column', [WIDE]: 'row' }, height: '100%', minHeight: 0 },
  content: {
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size4,
    minHeight: 0,
    minWidth: 0,
    outlineStyle: 'none',
    padding: spaceTokens.size4,
  },
  /** The graph takes all the room that is left. */
  graph: { overflow: 'hidden' },
  view: { overflowY: 'auto' },
})
