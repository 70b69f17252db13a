import { type ReactNode, isValidElement } from 'react'
import {
  MwPanelHeaderActions,
  MwPanelHeaderSubtitle,
  MwPanelHeaderTitle,
  PanelHeader,
} from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import type { IconName } from '#design/icons/icon.tsx'
import { visuallyHidden } from '#design/type/text-styles.ts'
import * as stylex from '@stylexjs/stylex'

export type ViewHeaderProps = {
  readonly name: string
  /** True for a chat with one person or bot. */
  readonly dm?: boolean | 'group'
  readonly thread?: boolean
  readonly topic?: string
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  /** Only screen readers need the title. */
  readonly titleHidden?: boolean
  readonly titleIcon?: IconName | null
  /** Stands before the title, in the place of its icon. */
  readonly titleControl?: ReactNode
  /** In the place of the name. */
  readonly heading?: ReactNode
}

/** The top of a conversation's pane. */
export function ViewHeader(props: ViewHeaderProps) {
  const { name, topic, leading, trailing, titleHidden = false, titleControl, heading } = props
  return (
    <MwShellHeader placement="flow" data-slot="pane-header">
      <PanelHeader>
        {leading}
        {titleHidden ? (
          <h2 {...stylex.props(visuallyHidden)}>{name}</h2>
        ) : (
          <>
            {titleControl}
            {isValidElement(heading) ? (
              <MwPanelHeaderTitle title={name}>{heading}</MwPanelHeaderTitle>
            ) : (
              <MwPanelHeaderTitle icon={titleIconOf(props)}>{heading ?? name}</MwPanelHeaderTitle>
            )}
          </>
        )}
        {topic && <MwPanelHeaderSubtitle>{topic}</MwPanelHeaderSubtitle>}
        {trailing && <MwPanelHeaderActions>{trailing}</MwPanelHeaderActions>}
      </PanelHeader>
    </MwShellHeader>
  )
}

function titleIconOf({ dm, thread, titleIcon, titleControl }: ViewHeaderProps): IconName | undefined {
  if (titleIcon) return titleIcon
  if (titleIcon === null || titleControl) return undefined
  if (thread) return 'thread'
  if (dm === 'group') return 'members'
  return dm ? 'mention' : 'hash'
}
