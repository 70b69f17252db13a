import * as stylex from '@stylexjs/stylex'
import { type MouseEvent, type ReactNode, useEffect, useState } from 'react'
import { colorTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { createResizableController } from '#kit/resizable/resizable-parts.ts'
import { useMediaQuery } from '#src/backend/page-state.ts'
import { ResizableGrip, ResizableGroup, ResizablePane } from './resizable-panes.tsx'

/** The chat's part of the width, in percent, as long as nobody has chosen another. */
export const defaultChatShare = 48
/** While it matches, one side shows at a time. */
export const narrowWorkspaceQuery = '(max-width: 64rem)'

const KEY_STEP = 5
/** Smaller moves aren't worth to be kept. */
const LEAST_CHANGE = 0.1

type ProjectSplitProps = {
  readonly chat: ReactNode
  readonly work: ReactNode
  /** The work shows. */
  readonly open?: boolean
  /** Only the work shows. */
  readonly focused?: boolean
  readonly share?: number
  /** Keeps the share that the person has chosen. */
  readonly onShare?: (share: number) => void
  /** Whether the page takes over what somebody else sees, who is followed. */
  readonly isFollowing?: () => boolean
}

/** The project's chat beside its work. */
export function ProjectSplit(props: ProjectSplitProps) {
  const { chat, work, open = true, focused = false, share = defaultChatShare, onShare, isFollowing } = props
  const [controller] = useState(createResizableController)
  const isNarrow = useMediaQuery(narrowWorkspaceQuery)
  const showsBoth = open && !focused && !isNarrow

  useEffect(() => {
    if (showsBoth && isFollowing?.()) controller.setLayout([share, 100 - share])
  }, [controller, share, showsBoth, isFollowing])

  const reset = (event: MouseEvent) => {
    event.preventDefault()
    controller.setLayout([defaultChatShare, 100 - defaultChatShare], { event: event.nativeEvent })
    onShare?.(defaultChatShare)
  }
  return (
    <ResizableGroup
      controller={controller}
      defaultLayout={[share, 100 - share]}
      step={KEY_STEP}
      disabled={!showsBoth}
      onLayoutCommit={([next = share], { reason }) => {
        if (reason === 'imperative' || !showsBoth || Math.abs(next - share) <= LEAST_CHANGE) return
        onShare?.(Math.round(next * 10) / 10)
      }}
      {...stylex.props(styles.split, isNarrow && styles.belowTabs)}
    >
      <ResizablePane
        minSize="300px"
        hidden={open && !showsBoth}
        data-project-expanded={open ? undefined : ''}
        className={pane}
      >
        {chat}
      </ResizablePane>
      <ResizableGrip
        aria-label="Resize the chat and the project"
        hidden={!showsBoth}
        onDoubleClick={reset}
        {...stylex.props(styles.grip)}
      />
      <ResizablePane
        minSize="360px"
        hidden={!open}
        data-project-expanded={open && !showsBoth ? '' : undefined}
        className={pane}
      >
        {work}
      </ResizablePane>
    </ResizableGroup>
  )
}

const styles = stylex.create({
  split: { flexBasis: 0, flexGrow: 1, flexShrink: 1, minHeight: 0, minWidth: 0 },
  belowTabs: { '--window-buttons': 'initial' },
  pane: {
    '--window-buttons': { default: null, ':not(:first-child, [data-project-expanded])': 'initial' },
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: 'column',
    overflow: 'hidden',
    position: 'relative',
  },
  grip: {
    backgroundColor: {
      default: colorTokens.borderDefault,
      ':is([data-hovering], [data-dragging])': colorTokens.borderStrong,
      ':focus-visible': colorTokens.outlineFocus,
    },
    display: { default: null, ':is([hidden])': 'none' },
    outline: 'none',
    // Above the panes, which may begin on the same pixel.
    position: 'relative',
    width: strokeTokens.widthHairline,
    zIndex: 1,
  },
})

const { className: pane } = stylex.props(styles.pane)
