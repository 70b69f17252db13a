import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'

type PaneTitleProps = { readonly leading?: ReactNode; readonly title: string; readonly trailing?: ReactNode }

export const PaneTitle = ({ leading, title, trailing }: PaneTitleProps) => (
  <MwShellHeader placement="flow" data-slot="pane-header">
    <PanelHeader>
      {leading}
      <MwPanelHeaderTitle>{title}</MwPanelHeaderTitle>
      {trailing && <MwPanelHeaderActions>{trailing}</MwPanelHeaderActions>}
    </PanelHeader>
  </MwShellHeader>
)

/** A screen of which there is nothing to show but one message. */
export const PaneState = ({ children, ...title }: PaneTitleProps & { readonly children: ReactNode }) => (
  <section aria-label={title.title} {...stylex.props(styles.pane)}>
    <PaneTitle {...title} />
    <div {...stylex.props(styles.body)}>{children}</div>
  </section>
)

export const LoadingRows = ({ label }: { readonly label: string }) => (
  <MwStack gap={3} padding={4} role="status" aria-label={label}>
    <Skeleton variant="card" />
    <Skeleton variant="card" />
  </MwStack>
)

const styles = stylex.create({
  pane: { display: 'flex', flexDirection: 'column', flexGrow: 1, height: '100%', minHeight: 0, minWidth: 0 },
  body: { display: 'grid', flexGrow: 1, minHeight: 0, overflow: 'auto' },
})
