import { type ComponentProps, createContext, type MouseEvent, use, useEffect, useId, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import {
  createResizableController,
  ResizableHandle,
  ResizablePanel,
  ResizableRoot,
} from '#kit/resizable/resizable-parts.ts'

type Controller = ReturnType<typeof createResizableController>
type PanelOptions = Pick<ComponentProps<typeof ResizablePanel>, 'defaultSize' | 'collapsible'>

/** What is known of the panes of a group, for the way back to the layout that they began with. */
type Group = {
  readonly controller: Controller
  readonly defaultLayout: readonly number[]
  readonly panels: Map<string, PanelOptions>
}
const GroupContext = createContext<Group | null>(null)

type GroupProps = Omit<ComponentProps<typeof ResizableRoot>, 'controller' | 'defaultLayout'> & {
  readonly controller?: Controller
  /** In percent. */
  readonly defaultLayout: readonly number[]
}

/** Panes side by side, whose sizes a double press on the grip between them brings back. */
export function ResizableGroup({ controller: given, defaultLayout, ...rest }: GroupProps) {
  const [own] = useState(createResizableController)
  const [panels] = useState(() => new Map<string, PanelOptions>())
  const controller = given ?? own
  return (
    <GroupContext value={{ controller, defaultLayout, panels }}>
      <ResizableRoot {...rest} defaultLayout={defaultLayout} controller={controller} />
    </GroupContext>
  )
}

export function ResizablePane({ id: given, ...rest }: ComponentProps<typeof ResizablePanel>) {
  const ownId = useId()
  const id = given ?? ownId
  const panels = use(GroupContext)?.panels
  const { defaultSize, collapsible } = rest
  useEffect(() => {
    panels?.set(id, { defaultSize, collapsible })
    return () => void panels?.delete(id)
  }, [panels, id, defaultSize, collapsible])
  return <ResizablePanel {...rest} id={id} />
}

type GripProps = Omit<ComponentProps<typeof ResizableHandle>, 'onDoubleClick'> & {
  /** Called first. It takes over when it prevents the default. */
  readonly onDoubleClick?: (event: MouseEvent) => void
  readonly withHandle?: boolean
}

export function ResizableGrip({ onDoubleClick, withHandle = false, children, ...rest }: GripProps) {
  const group = use(GroupContext)
  const reset = (event: MouseEvent) => {
    onDoubleClick?.(event)
    const { currentTarget: grip, nativeEvent } = event
    if (!group || !grip.parentElement || event.defaultPrevented) return
    const beside = [grip.previousElementSibling, grip.nextElementSibling]
    // The press folds such a pane.
    if (beside.some(pane => pane && group.panels.get(pane.id)?.collapsible)) return
    group.controller.setLayout(defaultPanelLayout(group, grip.parentElement), { event: nativeEvent })
  }
  return (
    <ResizableHandle {...rest} onDoubleClick={reset}>
      {state => (
        <>
          {withHandle && <MwIcon name="grip" size="small" />}
          {typeof children === 'function' ? children(state) : children}
        </>
      )}
    </ResizableHandle>
  )
}

/** The sizes, in percent, that the panes in the group's element began with. */
export function defaultPanelLayout(
  { defaultLayout, panels }: Pick<Group, 'defaultLayout' | 'panels'>,
  element: Element,
): readonly number[] {
  const panes = Array.from(element.children).filter(child => child.getAttribute('data-slot') === 'resizable-panel')
  if (defaultLayout.length === panes.length) return defaultLayout
  const isVertical = element.getAttribute('data-orientation') === 'vertical'
  const total = panes.reduce((sum, pane) => {
    const { width, height } = pane.getBoundingClientRect()
    return sum + (isVertical ? height : width)
  }, 0)
  const sizes = panes.map(({ id }) => panelSizePercent(panels.get(id)?.defaultSize, total))
  const left = 100 - sizes.reduce<number>((sum, size = 0) => sum + size, 0)
  const share = Math.max(0, left) / sizes.filter(size => size === undefined).length
  return sizes.map(size => size ?? share)
}

/** Nothing when the size isn't given, or when there is no room to measure it by. */
export function panelSizePercent(size: string | number | undefined, total: number): number | undefined {
  if (size === undefined || typeof size === 'number') return size
  const value = parseFloat(size)
  if (size.endsWith('%')) return value
  if (total === 0) return undefined
  const rootFontSize = parseFloat(getComputedStyle(document.documentElement).fontSize)
  return ((size.endsWith('rem') ? value * rootFontSize : value) / total) * 100
}
