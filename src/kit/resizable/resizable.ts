import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { type AttrView, onPartProps, type Part, type PartProps } from '#kit/core/parts/part.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { bindHandle, isMovable } from './bind-handle.ts'
import { isCollapsed, isNearly, type SizeValue } from './panel-constraints.ts'
import { createResizableApi, type ResizableApi } from './resizable-api.ts'
import {
  handleProps,
  initialState,
  isGroupDisabled,
  LIVE_KEYS,
  panelProps,
  resizableOptions,
  type ResizableState,
  stateOfOptions,
} from './resizable-state.ts'

/** Keys that concern panels and handles only through their own values. */
const SHARED = { layout: [], controlledLayout: [], ids: [], constraints: [], handles: [], fixedHandles: [] } as const

/** Panels side by side, with handles between them. */
export const resizable = defineComponent({
  name: 'resizable',
  options: resizableOptions,
  state: initialState,
  sync: stateOfOptions,
  live: LIVE_KEYS,
  api: createResizableApi,
  slots: define => ({
    root: define({
      attrs: state => ({
        'data-orientation': state.orientation,
        'data-disabled': flag(isGroupDisabled(state)),
        'data-dragging': flag(state.dragging !== null),
        style: `display:flex;flex-direction:${state.orientation === 'vertical' ? 'column' : 'row'}`,
      }),
      bind: (element, { store, api }) => {
        const { group } = api.internal
        let frame: number | undefined
        const sizes = new ResizeObserver(() => {
          frame ??= requestAnimationFrame(() => {
            frame = undefined
            group.resize()
          })
        })
        const stopForm = watchFormDisabled(element, store)
        sizes.observe(element)
        group.discover()
        return () => {
          sizes.disconnect()
          if (frame !== undefined) cancelAnimationFrame(frame)
          stopForm()
        }
      },
    }),
    panel: define({
      props: panelProps,
      selects: partSelects({ ...SHARED, handleValues: [], hovering: [], dragging: [], sizes: view => [view.key] }),
      attrs: (state, { key, props }) => ({
        id: key,
        'data-orientation': state.orientation,
        style: `flex:${flexOf(props.defaultSize)};min-width:0;min-height:0`,
      }),
      live: liveAttrs((state: ResizableState, { key }) => {
        const size = state.sizes[key]
        const limits = state.constraints[state.ids.indexOf(key)]
        if (size === undefined || !limits) return {}
        const isShut = isCollapsed(size, limits)
        return {
          style: `--resizable-panel-size:${size}%`,
          'data-collapsed': flag(isShut),
          inert: flag(isShut && isNearly(size, 0)),
        }
      }),
      bind: (_, part) => {
        const { group } = part.api.internal
        const stopProps = onPartProps(part, group.discover)
        group.discover()
        return () => {
          stopProps()
          group.discover()
        }
      },
    }),
    handle: define({
      props: handleProps,
      role: 'separator',
      focus: 'tab-stop',
      keys: ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', 'End', 'Enter'],
      selects: partSelects({
        ...SHARED,
        sizes: [],
        handleValues: view => [view.key],
        hovering: view => [view.key],
        dragging: view => [view.key],
      }),
      attrs: (state, { key, props }) => {
        const isDisabled = isGroupDisabled(state) || props.disabled === true
        return {
          'aria-disabled': isDisabled ? 'true' : null,
          'aria-orientation': state.orientation === 'vertical' ? 'horizontal' : 'vertical',
          'data-orientation': state.orientation,
          'data-disabled': flag(isDisabled),
          'data-dragging': flag(state.dragging === key),
          style: 'flex:none;touch-action:none;user-select:none',
        }
      },
      live: liveAttrs((state: ResizableState, { key, props }: AttrView<{ readonly disabled?: boolean }>) => {
        const value = state.handleValues[key]
        return {
          'data-hovering': flag(state.hovering === key),
          ...(value && {
            tabindex: isMovable(state, key, props.disabled) ? '0' : null,
            'aria-controls': value.panel,
            'aria-valuenow': String(Math.round(value.now)),
            'aria-valuemin': String(Math.round(value.min)),
            'aria-valuemax': String(Math.round(value.max)),
          }),
        }
      }),
      on: {
        keydown: (event, { el, key, props, store, api }) => {
          const handle = store.get().handles[key]
          if (!el || handle === undefined || !isMovable(store.get(), key, props.disabled)) return
          if (event.altKey || event.ctrlKey || event.metaKey) return
          if (event.key !== 'Enter') return api.internal.keys.press(event, handle, el)
          event.preventDefault()
          api.internal.toggle(handle, event)
        },
        keyup: (event, { api }) => api.internal.keys.end(event),
        focusout: (_, { api }) => api.internal.keys.end(),
        dblclick: (event, { key, props, store, api }) => {
          const handle = store.get().handles[key]
          if (handle !== undefined && isMovable(store.get(), key, props.disabled)) api.internal.toggle(handle, event)
        },
      },
      bind: (element, part) => bindHandle(element, part, () => rootOf(part)),
    }),
  }),
  agent: { actions: ['setLayout', 'collapse', 'expand'] },
  controlled: ['layout'],
  commits: ['layout'],
})

const rootOf = (part: Part<PartProps, ResizableApi, ResizableState>) => part.owner.parts.inSlot('root')[0]?.el

const flag = (isSet: boolean) => (isSet ? '' : null)

/** Until the layout is known, panels take their own size or share the rest. */
function flexOf(size: SizeValue | undefined): string {
  if (size === undefined) return '1 1 var(--resizable-panel-size,0px)'
  const basis = typeof size === 'string' && /[a-z%]\s*$/.test(size) ? size.trim() : `${size}%`
  return `0 1 var(--resizable-panel-size,${basis})`
}
