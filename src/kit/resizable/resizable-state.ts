import { type ComponentContext, kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { HandleValue } from './handle-values.ts'
import type { Layout } from './move-handle.ts'
import type { PanelConstraints, SizeValue } from './panel-constraints.ts'
import type { LayoutStorage } from './saved-layouts.ts'

export const resizableOptions = {
  layout: kind<Layout | string>('list'),
  defaultLayout: kind<Layout | string>('list'),
  onLayoutChange: 'callback',
  onLayoutCommit: 'callback',
  orientation: kind<'horizontal' | 'vertical'>('string'),
  disabled: 'boolean',
  /** How far arrow keys move a handle, in percent; the large step is for Shift. */
  step: 'number',
  largeStep: 'number',
  /** Under this the layouts are saved, one for each set of panels. */
  autoSaveId: 'string',
  storage: kind<LayoutStorage>('value'),
  controller: 'value',
} as const
type ResizableOptions = OptionValues<typeof resizableOptions>

export const panelProps = {
  id: 'id',
  defaultSize: kind<SizeValue>('value'),
  minSize: kind<SizeValue>('value'),
  maxSize: kind<SizeValue>('value'),
  collapsedSize: kind<SizeValue>('value'),
  collapsible: 'boolean',
} as const
export const handleProps = { id: 'id', disabled: 'boolean' } as const

type ByKey<Value> = { readonly [key: string]: Value }
export type ResizableState = {
  orientation: 'horizontal' | 'vertical'
  disabled: boolean
  formDisabled: boolean
  step: number
  largeStep: number
  layout: Layout
  /** The layout as the page gives it. */
  controlledLayout: Layout | null
  /** The panels in the order of the page, and what each allows. */
  ids: readonly string[]
  constraints: readonly PanelConstraints[]
  /** The panel before each handle. */
  handles: ByKey<number>
  /** By panel: the handle after it stays where it is. */
  fixedHandles: readonly boolean[]
  hovering: string | null
  dragging: string | null
  sizes: ByKey<number>
  handleValues: ByKey<HandleValue>
}
export type ResizableContext = ComponentContext<typeof resizableOptions, ResizableState>

/** Everything but the options and a drag changes attributes alone. */
export const LIVE_KEYS = [
  'layout',
  'controlledLayout',
  'ids',
  'constraints',
  'handles',
  'fixedHandles',
  'hovering',
  'sizes',
  'handleValues',
] as const

export const readLayout = (layout: Layout | string | null | undefined): Layout | null =>
  typeof layout === 'string' ? layout.split(',').map(Number) : (layout ?? null)

export const stateOfOptions = ({ orientation, disabled, step, largeStep, layout }: ResizableOptions) => ({
  orientation: orientation === 'vertical' ? ('vertical' as const) : ('horizontal' as const),
  disabled: disabled ?? false,
  step: step ?? 1,
  largeStep: largeStep ?? 10,
  controlledLayout: readLayout(layout),
})

export const initialState = (options: ResizableOptions): ResizableState => ({
  ...stateOfOptions(options),
  formDisabled: false,
  layout: [],
  ids: [],
  constraints: [],
  handles: {},
  fixedHandles: [],
  hovering: null,
  dragging: null,
  sizes: {},
  handleValues: {},
})

export const isGroupDisabled = ({ disabled, formDisabled }: ResizableState): boolean => disabled || formDisabled
