import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { CollapsiblePanel, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { hiddenOnNarrowStyle } from './pane-layout.ts'

/** What a closed sidebar hides. It stays there, with all that was scrolled and typed in it. */
export const MwShellSidebarPanel = ({ className, ...rest }: ComponentProps<typeof CollapsiblePanel>) => (
  <CollapsiblePanel {...rest} keepMounted className={mergeClassName(panel, className)} />
)

type ToggleProps = Omit<ComponentProps<typeof CollapsibleTrigger>, 'children' | 'render' | 'className'> & {
  readonly hiddenOnNarrow?: boolean
  readonly className?: string
  readonly children?: ReactNode
}

/** Opens and closes the sidebar. */
export function MwShellSidebarToggle({ hiddenOnNarrow, className, children, ...rest }: ToggleProps) {
  const { className: own } = stylex.props(hiddenOnNarrow && hiddenOnNarrowStyle)
  return (
    <CollapsibleTrigger
      aria-label="Sidebar"
      {...rest}
      render={(props, { open }) => (
        <Button
          {...props}
          variant="ghost"
          size="icon"
          title={open ? 'Hide sidebar' : 'Show sidebar'}
          className={joinClassNames(own, className)}
        />
      )}
    >
      {children ?? <MwIcon name="sidebar" />}
    </CollapsibleTrigger>
  )
}

const styles = stylex.create({ panel: { display: { default: 'contents', ':is([data-closed])': 'none' } } })

const { className: panel } = stylex.props(styles.panel)
