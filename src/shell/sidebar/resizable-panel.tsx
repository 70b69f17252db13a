import * as stylex from '@stylexjs/stylex'
import { type ReactNode, type Ref, useRef } from 'react'
import { MwSplitViewHandle } from '#design/frame/split-handle.tsx'
import { paneStyles } from '#design/styles/pane-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import { isResizing, panelWidths, type PanelName, savePanelWidth } from '../workspace/panel-widths.ts'
import { useNavigationOpen } from '../workspace/panes.ts'
import { panelSizes, useWindowWidth } from './panel-sizes.ts'

type ResizablePanelProps = {
  readonly name: PanelName
  readonly ref?: Ref<HTMLDivElement>
  readonly label?: string
  readonly handle: string
  /** It belongs to the person: while they follow somebody, a new width isn't kept. */
  readonly lasts: boolean
  readonly onCollapse?: () => void
  /** One `aside`, which fills the panel. */
  readonly children: ReactNode
}

/** A column whose inner edge can be dragged. */
export function ResizablePanel({ name, ref, label, handle, lasts, onCollapse, children }: ResizablePanelProps) {
  const sizes = panelSizes(useWindowWidth(), usePreferences().panelWidths, useNavigationOpen())
  const { width, min, max } = sizes[name]
  const { normal } = panelWidths[name]
  const isStart = name === 'navigation'
  /** Before the drag: closed by dragging, the panel comes back as wide as it was. */
  const widthBefore = useRef(width)
  return (
    <div
      ref={ref}
      role={label && 'group'}
      aria-label={label}
      data-pane-host=""
      {...stylex.props(styles.panel, isStart ? styles.beside : paneStyles.edgeStart)}
      style={{ width }}
    >
      {children}
      <MwSplitViewHandle
        label={handle}
        edge={isStart ? 'right' : 'left'}
        gap={isStart ? undefined : '0px'}
        value={width}
        min={min}
        max={max}
        defaultValue={normal}
        onResizingChange={isDragged => {
          isResizing.set(isDragged)
          if (isDragged) widthBefore.current = width
        }}
        onResize={(size = normal, isFinal) => savePanelWidth(name, size, isFinal && lasts)}
        onCollapse={
          onCollapse &&
          (() => {
            savePanelWidth(name, widthBefore.current, false)
            onCollapse()
          })
        }
      />
    </div>
  )
}

const styles = stylex.create({
  // With a larger font the words need more room.
  panel: { display: 'flex', flexShrink: 0, minHeight: 0, minWidth: '12.5rem', position: 'relative' },
  // The sidebar stands beside the card that holds the other panels.
  beside: { marginInlineEnd: spaceTokens.size1_5 },
})
